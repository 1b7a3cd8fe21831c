/** Ways in which somebody can help. Their places are their ids, from 1, to which the app knows suggestions. */
export const roleTitles: Record<string, string[]> = {
  en: [
    'Listens to me',
    'Makes me laugh',
    'Gives good advice',
    'Helps in everyday life',
    'Gets me out of the house',
    'Is there when it gets hard',
  ],
  es: [
    'Me escucha',
    'Me hace reír',
    'Me da buenos consejos',
    'Me ayuda en el día a día',
    'Me saca de casa',
    'Está ahí en los momentos difíciles',
  ],
  fr: [
    'M’écoute',
    'Me fait rire',
    'Me donne de bons conseils',
    'M’aide au quotidien',
    'Me fait sortir de chez moi',
    'Est là dans les moments difficiles',
  ],
  pt: [
    'Ouve-me',
    'Faz-me rir',
    'Dá-me bons conselhos',
    'Ajuda-me no dia a dia',
    'Tira-me de casa',
    'Está presente nos momentos difíceis',
  ],
  pt_BR: [
    'Me escuta',
    'Me faz rir',
    'Me dá bons conselhos',
    'Me ajuda no dia a dia',
    'Me tira de casa',
    'Está comigo nos momentos difíceis',
  ],
}
