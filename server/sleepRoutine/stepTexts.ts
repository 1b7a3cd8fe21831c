/** What the steps of a sleep routine are called, in each language of the app. */
export interface StepTexts {
  PREPARE_MY_ROOM: string
  PREPARE_MYSELF: string
  MY_STRATEGIES: string
  room: string
  habits: string
  tomorrow: string
  worries: string
  story: string
  breath: string
  muscles: string
  body: string
  sounds: string
}

const en: StepTexts = {
  PREPARE_MY_ROOM: 'My room',
  PREPARE_MYSELF: 'My evening',
  MY_STRATEGIES: 'What helps me fall asleep',
  room: 'Make the room dark, quiet and cool',
  habits: 'Go easy on coffee, alcohol and screens',
  tomorrow: 'Note what tomorrow brings',
  worries: 'Put my worries on paper',
  story: 'Listen to a slow story',
  breath: 'Breathe deeply',
  muscles: 'Tighten my muscles and let go',
  body: 'Wander through my body',
  sounds: 'Listen to quiet sounds',
}

const es: StepTexts = {
  PREPARE_MY_ROOM: 'Mi habitación',
  PREPARE_MYSELF: 'Mi noche',
  MY_STRATEGIES: 'Lo que me ayuda a dormirme',
  room: 'Dejar la habitación oscura, fresca y en silencio',
  habits: 'Moderar el café, el alcohol y las pantallas',
  tomorrow: 'Anotar lo que toca mañana',
  worries: 'Dejar mis preocupaciones en papel',
  story: 'Escuchar una historia lenta',
  breath: 'Respirar hondo',
  muscles: 'Tensar los músculos y soltar',
  body: 'Recorrer mi cuerpo',
  sounds: 'Escuchar sonidos suaves',
}

const fr: StepTexts = {
  PREPARE_MY_ROOM: 'Ma chambre',
  PREPARE_MYSELF: 'Ma soirée',
  MY_STRATEGIES: 'Ce qui m’aide à m’endormir',
  room: 'Une chambre sombre, calme et fraîche',
  habits: 'Lever le pied sur le café, l’alcool et les écrans',
  tomorrow: 'Noter ce qui m’attend demain',
  worries: 'Coucher mes soucis sur le papier',
  story: 'Écouter une histoire lente',
  breath: 'Respirer profondément',
  muscles: 'Contracter mes muscles, puis relâcher',
  body: 'Parcourir mon corps',
  sounds: 'Écouter des sons paisibles',
}

const pt: StepTexts = {
  PREPARE_MY_ROOM: 'O meu quarto',
  PREPARE_MYSELF: 'O meu serão',
  MY_STRATEGIES: 'O que me ajuda a adormecer',
  room: 'Deixar o quarto escuro, fresco e em silêncio',
  habits: 'Moderar o café, o álcool e os ecrãs',
  tomorrow: 'Anotar o que me espera amanhã',
  worries: 'Deixar as preocupações no papel',
  story: 'Ouvir uma história lenta',
  breath: 'Respirar fundo',
  muscles: 'Contrair os músculos e soltar',
  body: 'Percorrer o meu corpo',
  sounds: 'Ouvir sons tranquilos',
}

const pt_BR: StepTexts = {
  ...pt,
  PREPARE_MY_ROOM: 'Meu quarto',
  PREPARE_MYSELF: 'Minha noite',
  MY_STRATEGIES: 'O que me ajuda a pegar no sono',
  habits: 'Maneirar no café, no álcool e nas telas',
  body: 'Percorrer meu corpo',
}

export const stepTexts: Record<string, StepTexts> = { en, es, fr, pt, pt_BR }
