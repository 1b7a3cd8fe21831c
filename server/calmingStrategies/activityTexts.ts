interface ActivityTexts {
  name: string
  /** Where it is introduced. */
  description: string
  /** What to do, for one that is no exercise of the app. */
  activityText?: string
}

/** In each language in the same order. */
export const activityTexts: Record<string, ActivityTexts[]> = {
  en: [
    {
      name: 'Breathe slowly',
      description: 'A long breath out tells your body that it is safe. Two minutes are enough.',
    },
    {
      name: 'Use my five senses',
      description: 'What do you see, hear, feel? It leads you out of your head and back into the room.',
    },
    {
      name: 'Let my muscles go',
      description: 'Make each part of your body tight for a moment, then let it grow soft.',
    },
    {
      name: 'Step outside',
      description: 'Other air, other light, a few steps. Often the worst is over by the next corner.',
      activityText:
        'Put on your shoes and go as far as you like. Look for three things that you have never noticed.',
    },
    {
      name: 'Listen to music',
      description: 'Songs that know how you feel, or some that take you somewhere else.',
      activityText: 'Choose one song that does you good. Close your eyes and listen until the end.',
    },
    {
      name: 'Talk to somebody',
      description: 'Nobody has to solve anything. A voice that you like is enough.',
      activityText:
        'Call or write to somebody who is good for you. “I don’t feel well, do you have a minute?” is all it takes.',
    },
  ],
  es: [
    {
      name: 'Respirar despacio',
      description: 'Soltar el aire lentamente le dice a tu cuerpo que está a salvo. Bastan dos minutos.',
    },
    {
      name: 'Usar mis cinco sentidos',
      description: '¿Qué ves, oyes, sientes? Te saca de tus pensamientos y te devuelve al presente.',
    },
    {
      name: 'Soltar los músculos',
      description: 'Tensa un momento cada parte del cuerpo y deja que se ablande.',
    },
    {
      name: 'Salir a la calle',
      description: 'Otro aire, otra luz, unos pasos. A menudo lo peor pasa antes de la próxima esquina.',
      activityText:
        'Ponte los zapatos y camina hasta donde quieras. Busca tres cosas que nunca habías visto.',
    },
    {
      name: 'Escuchar música',
      description: 'Canciones que saben cómo te sientes, o que te llevan a otro lugar.',
      activityText: 'Elige una canción que te haga bien. Cierra los ojos y escúchala hasta el final.',
    },
    {
      name: 'Hablar con alguien',
      description: 'Nadie tiene que resolver nada. Basta con una voz que te gusta.',
      activityText:
        'Llama o escribe a alguien que te haga bien. Basta con decir: «No estoy bien, ¿tienes un minuto?».',
    },
  ],
  fr: [
    {
      name: 'Respirer lentement',
      description: 'Une longue expiration dit à votre corps qu’il est en sécurité. Deux minutes suffisent.',
    },
    {
      name: 'Éveiller mes cinq sens',
      description: 'Que voyez-vous, entendez-vous, sentez-vous ? Vous quittez vos pensées et revenez ici.',
    },
    {
      name: 'Relâcher mes muscles',
      description: 'Contractez un instant chaque partie du corps, puis laissez-la se détendre.',
    },
    {
      name: 'Sortir un moment',
      description:
        'Un autre air, une autre lumière, quelques pas. Souvent, le pire passe avant le coin de la rue.',
      activityText:
        'Mettez vos chaussures et allez aussi loin que vous voulez. Cherchez trois choses que vous n’aviez jamais vues.',
    },
    {
      name: 'Écouter de la musique',
      description: 'Des chansons qui savent ce que vous ressentez, ou qui vous emmènent ailleurs.',
      activityText:
        'Choisissez une chanson qui vous fait du bien. Fermez les yeux et écoutez-la jusqu’au bout.',
    },
    {
      name: 'Parler à quelqu’un',
      description: 'Personne n’a rien à résoudre. Une voix que vous aimez suffit.',
      activityText:
        'Appelez quelqu’un qui vous fait du bien, ou écrivez-lui. « Je ne vais pas bien, tu as une minute ? » suffit.',
    },
  ],
  pt: [
    {
      name: 'Respirar devagar',
      description: 'Deitar o ar fora lentamente diz ao seu corpo que está seguro. Bastam dois minutos.',
    },
    {
      name: 'Usar os meus cinco sentidos',
      description: 'O que vê, ouve e sente? Sai dos pensamentos e volta ao lugar onde está.',
    },
    {
      name: 'Soltar os músculos',
      description: 'Contraia cada parte do corpo por um momento e deixe-a ficar leve.',
    },
    {
      name: 'Sair um pouco',
      description: 'Outro ar, outra luz, alguns passos. Muitas vezes o pior passa antes da próxima esquina.',
      activityText: 'Calce os sapatos e vá até onde quiser. Procure três coisas em que nunca tinha reparado.',
    },
    {
      name: 'Ouvir música',
      description: 'Canções que sabem como se sente, ou que o levam para outro lugar.',
      activityText: 'Escolha uma canção que lhe faça bem. Feche os olhos e ouça-a até ao fim.',
    },
    {
      name: 'Falar com alguém',
      description: 'Ninguém tem de resolver nada. Basta uma voz de que gosta.',
      activityText:
        'Ligue ou escreva a alguém que lhe faz bem. “Não estou bem, tens um minuto?” é quanto basta.',
    },
  ],
  pt_BR: [
    {
      name: 'Respirar devagar',
      description: 'Soltar o ar lentamente diz ao seu corpo que ele está seguro. Dois minutos bastam.',
    },
    {
      name: 'Usar meus cinco sentidos',
      description: 'O que você vê, ouve e sente? Isso tira você dos pensamentos e traz de volta para cá.',
    },
    {
      name: 'Soltar os músculos',
      description: 'Contraia cada parte do corpo por um momento e deixe que ela amoleça.',
    },
    {
      name: 'Sair um pouco',
      description: 'Outro ar, outra luz, alguns passos. Muitas vezes o pior passa antes da próxima esquina.',
      activityText: 'Calce os sapatos e vá até onde quiser. Procure três coisas que você nunca tinha notado.',
    },
    {
      name: 'Ouvir música',
      description: 'Músicas que sabem como você se sente, ou que levam você para outro lugar.',
      activityText: 'Escolha uma música que faça bem a você. Feche os olhos e ouça até o fim.',
    },
    {
      name: 'Falar com alguém',
      description: 'Ninguém precisa resolver nada. Basta uma voz de que você gosta.',
      activityText:
        'Ligue ou escreva para alguém que faz bem a você. “Não estou bem, você tem um minuto?” já basta.',
    },
  ],
}
