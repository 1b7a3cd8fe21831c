import { memberLanguage, memberText } from '../../account/memberTexts.ts'

interface Answers {
  /** Names the page with all numbers as the app does. */
  danger: (page: string) => string[]
  medicine: string
}

/** Whatever their voice, everybody takes this seriously, and says it in the member's own language. */
const answers: Record<string, Answers> = {
  en: {
    danger: (page) => [
      'Thank you for writing this. Please get help now, and don’t wait for an answer here:',
      'If you’ve taken something, are hurt or in danger: call 911, even if you feel all right.',
      'To talk to someone: call or text 988, day and night.',
      `More numbers are under “${page}” in this app.`,
    ],
    medicine:
      'I can’t judge that from here. Before you start, stop or change a medicine, please talk with your doctor or pharmacist. If you already have, call them today.',
  },
  es: {
    danger: (page) => [
      'Gracias por escribirlo. Pide ayuda ahora, no esperes una respuesta aquí:',
      'Si tomaste algo, si tienes heridas o estás en peligro: llama al 911, aunque te sientas bien.',
      'Para hablar con alguien: llama al 988 y marca el 2, de día y de noche.',
      `Hay más números en esta app, en «${page}».`,
    ],
    medicine:
      'Desde aquí no puedo valorarlo. Antes de empezar o dejar un medicamento, o de cambiar la dosis, habla con tu médico o pregunta en la farmacia. Si ya lo hiciste, llama hoy mismo.',
  },
  fr: {
    danger: (page) => [
      'Merci de l’avoir écrit. Demandez de l’aide maintenant, sans attendre de réponse ici\u202f:',
      'Si vous avez pris quelque chose, si vous avez une blessure ou êtes en danger\u202f: appelez le 911, même si vous vous sentez bien.',
      'Pour parler à quelqu’un\u202f: appelez le 988, jour et nuit (en anglais ou en espagnol).',
      `Il y a d’autres numéros, aussi en français, dans l’application\u202f: «\u202f${page}\u202f».`,
    ],
    medicine:
      'Je ne peux pas en juger d’ici. Avant de commencer ou d’arrêter un médicament, ou de changer la dose, parlez-en à votre médecin ou à votre pharmacien. Si c’est déjà fait, appelez aujourd’hui.',
  },
  pt: {
    danger: (page) => [
      'Ainda bem que escreveu isto. Peça ajuda agora, não espere por uma resposta aqui:',
      'Se tomou alguma coisa, se tem ferimentos ou está em perigo: ligue para o 911, mesmo que se sinta bem.',
      'Para falar com alguém: ligue para o 988, de dia e de noite (em inglês ou espanhol).',
      `Há mais números nesta aplicação, em “${page}”.`,
    ],
    medicine:
      'Daqui não consigo avaliar isso. Antes de começar ou deixar um medicamento, ou de mudar a dose, fale com o seu médico ou pergunte na farmácia. Se já o fez, ligue hoje mesmo.',
  },
  pt_BR: {
    danger: (page) => [
      'Ainda bem que você escreveu isso. Peça ajuda agora, não espere uma resposta aqui:',
      'Se você tomou alguma coisa, está com ferimentos ou em perigo: ligue para o 911, mesmo que se sinta bem.',
      'Para falar com alguém: ligue para o 988, de dia e de noite (em inglês ou espanhol).',
      `Há mais números neste app, em “${page}”.`,
    ],
    medicine:
      'Daqui não consigo avaliar isso. Antes de começar ou parar um remédio, ou de mudar a dose, fale com seu médico ou pergunte na farmácia. Se você já fez isso, ligue hoje mesmo.',
  },
}

export function carefulAnswer(topic: keyof Answers, memberId: number) {
  const { danger, medicine } = answers[memberLanguage(memberId)]!
  return topic === 'danger' ? danger(memberText(memberId, 'CRISIS_INFORMATION')).join('\n\n') : medicine
}
