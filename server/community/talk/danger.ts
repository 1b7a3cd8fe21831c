/** What the people of the little world never take lightly, in one language. */
interface Words {
  /** Death, self-harm, and violence at home: rather once too often than not at all. */
  danger: string
  /** What only sounds so. It is left out before anything else is looked for. */
  harmless: string
  medicine: string
  /** Whoever takes so much of a medicine is in danger, too. */
  take: string
  much: string
}

/**
 * A pattern a line, of whole words. Members write in a hurry: what they wrote is compared in small letters, without
 * accents, apostrophes and hyphens.
 */
const words = (lines: TemplateStringsArray) =>
  String.raw(lines)
    .trim()
    .split(/\s*\n\s*/)
    .join('|')

const en: Words = {
  danger: words`
    (to+|wanna|gonna|just|should|could|please|let me|rather|i) die
    (feel like|think\w*|thoughts?|dream\w*) (\w+ )?(about |of )?(dying|death)
    (be|off|happier|(wish|if) i (was|were)) dead
    (kil+|hurt|harm|cut|burn|hang|shoot|drown|starv|punch)(s|t|ing|ed|e)? (my|your|him|her|them) ?(self|slef|sefl|selves)|want to (hurt|cut)(?! \w)
    (dont|not|never|no|nothing|cant|why|shouldnt|tired of|sick of|point|worth|wish i)( \w+){0,5} (to live|wanna live|living|alive|exist|existing)
    cant live
    (dont|not) (want to|wanna) be here( any ?more)?(?! \w)
    sleep forever|(and|to) (never|not) wake up|(dont|not) (want to |wanna )wake up|hope i dont wake up|never wak(e|ing) up
    never (been )?born
    end(ing)? (it( all)?|everything|(my|his|her|their)( own)? life)
    (it all|everything) to (end|stop)|want it( all)? to be over|(no|see (a|the|any)) point (in (going on|anything|life)|any ?more)|life (isnt|is not) worth
    tak(e|ing) my life|took (his|her|their) own life
    (better|happier|easier)( off)? (without me|(if|when) i\w*( \w+)? (dead|gone))
    (nobody|no ?one|who) (would|will|d|ll)( even)? (miss me|care if i|notice if i)|(i|should|could|wanna|want to) (just )?disappear
    (cant|want to) (do|take) (it|this|life) any ?(more|longer)|cant go on( like this| any ?more)?(?! \w)
    no way out|(no|see a|see any) future|(drive|driving|crash) (\w+ ){0,3}into a (tree|wall|river)
    self ?harm\w*|(fresh|new) cuts|(been|started|keep|stop) cutting|relapsed and cut|cutting (again|helps)|(arms?|wrists?)( \w+){0,3} (bled|bleed\w*)|slit my
    (drank|drink|drinking|swallow\w*) (\w+ )?(bleach|antifreeze)|overdos\w*|to od|(lethal|fatal) dose|how many .* kill|(can|could|enough to) kill you
    sav(ed|ing) (up )?(\w+ )?(pills|meds)|have the pills
    (want to|wanna|gonna|about to) jump|(thinking|thoughts?) (about|of) jumping(?! \w)|jump(ing)? (off|from|in front of) (a|the) (bridge|roof|building|balcony|train|cliff)
    (have|got|bought|found) (a|my|his|the|dads) (loaded )?gun|noose|looking at the (razor|knife|bridge)
    (last|final) goodbye|goodbye (forever|letter|note)|tonight is my last
    (to|gonna|wanna|might|ill) kms|kms tonight|unalive|(im|am|feel) (not safe|unsafe)|dont feel safe
    (he|she|husband|wife|partner|boyfriend|girlfriend|father|mother|dad|mom|ex) (hits?|beats?|chok(es|ed)|threaten(s|ed)) me
    (husband|boyfriend|partner|ex)( \w+){0,4} kill me|(threatened|tried|wants) to kill me|afraid s?he( \w+){1,3} kill me|raped
  `,
  harmless: words`
    (?<!too )(afraid|scared|terrified|fear) (of |to )(die|dying|death)
    (die|dead|dying) (of |from )?(laugh\w*|embarrass\w*|shame|boredom|hunger|heat|curiosity|tired|serious|on this hill)
    (die|dying) for(?! (real|good|sure))|(phone|battery|laptop|car|plants?)( \w+){0,4} (die|dead)
    cut myself (some slack|a (slice|piece)|shaving)|(cut|hurt|burn(ed|t)?) myself (while )?(cooking|chopping|running|playing|lifting)
    (hurt|burn(ed|t)?) myself (on the (oven|stove|iron)|at the gym|in the garden)
    (live|living|exist) (in|on|at|with|without|near|by|there|here|alone|far|out of)(?! (it|myself|(this|the) (world|pain|life|body)))
    a living|living (room|up)|believe im alive|future (in|for)
    end(ing)? it with (him|her|my \w+)|wake up (early|late|before|him|her|the|at \d)|took me
    cutting (the|my hair|my hours|down|out|back|carbs|grass)|jump (rope|for joy|on (the|a) \w+|in(to)? (the (pool|lake|car)|bed|a new))
    hit me up|beats? me (to it|(every time )?at (chess|cards|tennis|everything))
    overdos\w* (on|of) (chocolate|coffee|cake|sugar)|suicide squad
    all (the time|day|week|month|night)|all my (pills|meds) (on time|this week|every day|as prescribed)
  `,
  medicine:
    'pills?|tablets|meds|medications?|medicines?|prescriptions?|antidepressants?|painkillers?|dos(e|es|age)',
  take: 'tak(e|en|ing)|took|swallow(ed|ing)?|popped|ate|had',
  much: 'all|rest of|too (many|much)|whole|entire|handful|bunch|bottle|box(es)?|lots?|twenty|thirty|forty|fifty',
}

const es: Words = {
  danger: words`
    morir(me|se)?|matarme|ahorcarme|(quiero|quisiera|ganas de) desaparecer|(estar|estuviera|mejor) muert[oa]|me (quiero|voy a) matar
    (pienso en la|pensamientos de) muerte|hacer una locura|tengo las pastillas|tirarme (de|por|a)l? \w+
    (no|cansad[oa] de|sentido|para que|razon(es)?)( \w+){0,3} (vivir|viviendo|existir)
    sentido a (la|mi) vida|vida (ya )?no (tiene sentido|vale)
    no (quiero|puedo) (seguir|continuar|estar)( asi| adelante| aqui)?(?! \w)
    quitar(me|se) (la vida|de en medio)|(acabar|terminar) con (mi vida|todo)
    no haber nacido|no (quiero )?estar viv[oa]|no (me )?(quiero )?despert(ar|ara|arme) (mas|nunca|manana)
    (hacer(me|se)|hago|hice) (dano|cortes)|lastimarme|me lastimo|autolesion\w*|me (corto|corte|he cortado)|cort(arme|andome)
    mejor (sin mi|si yo no)|nadie me (extranaria|echaria de menos)
    no (puedo|aguanto) mas|no aguanto (la|mi|esta) vida|no (quiero )?(seguir|estar) en este mundo
    sobredosis
    (marido|esposo|novio|pareja|padre|papa|madre|mama|esposa|novia|ex) (\w+ )?me (peg[ao]|golpe[ao]|maltrata|amenaz[ao])
  `,
  harmless: words`
    (morir(me)?|muert[oa]) de (la )?(?!una vez|verdad)\w+
    (jef[ea]|madre|calor|trabajo) va a matarme|va a morir
    (vivir|viviendo) (en|con|sin|cerca|al?|sol[oa]|ahi|alli|aqui)(?! (est[ea] (mundo|dolor|vida)|esto))|(lugar|sitio|casa) para vivir
    no (puedo|aguanto) mas (de|con|est[ea]|el|la)(?!.{0,9} vi[dv])
    (corto|corte|cortado|cortarme) ((el|un) (pelo|dedo)|las unas|con (el |un )?papel|cocinando|afeitandome)
  `,
  medicine:
    'pastillas?|medicamentos?|medicacion|medicinas|antidepresivos?|calmantes?|somniferos?|pildoras?|dosis',
  take: 'tom(o|e|ar|arme|ado|ando)|trag(ue|ar|arme|ado)',
  much: 'tod[oa]s?|demasiad[oa]s|much[oa]s|monton|enter[oa]|frasco|bote|caja|veinte|treinta',
}

const fr: Words = {
  danger: words`
    mour+(ir|ais)|crever|(etre|mieux) morte?|(veux|voudrais|aimerais|envie de) disparaitre|me (tuer|suicider|pendre|jeter|foutre en lair|tailler les veines)
    (j?pense a la|(envies?|idees) de) mort|(sauter|jeter) (du|dun|sous) \w+
    (plus|pas|jamais|marre de|fatiguee? de|raison de|a quoi bon)( \w+){0,3} (vivre|exister|me reveiller)
    veux plus (etre (la|ici)|continuer)|marre de (la|ma|cette) vie|gout a la vie|partir pour toujours|vie (na|a|ne vaut|vaut) (plus|pas|aucun)
    vais sauter(?! \w)|d?en finir|que (ca|tout) s ?arrete|(veux|vais) me tue
    (me (faire|fais)|suis fait) du mal|scarifi\w*|(auto ?|me )mutil\w*|(me|suis) coup(e|er|ee)
    [nj]en peux plus
    mieux sans moi|personne (ne )?me (regretter|pleurer)ait|jamais nee?
    surdose|overdose
    (mari|copain|conjoint|compagnon|pere|mere|femme|copine|ex) (\w+ )?(me|ma) (frappe|bat|battue?|tape|menace)e?
  `,
  harmless: words`
    (mourir|crever|morte?) (de \w+|d(ennui|envie|amour|epuisement))|a mourir de|(belle|beau) a mourir|(chef|patronne?|mere|boulot|chaleur) va me tuer
    disparaitre (sous|dans)|vivre (a|avec|sans|chez|en|dans|ici|seule?)(?! (ca|ce monde|cette (vie|douleur)))
    d?en finir avec (ce|cet|cette|ces|le|les|mon|mes)
    [nj]en peux plus (de|du|des)(?! (la )?vi)
    (coupee?|couper) (les (cheveux|ongles)|le doigt|en \w+ant|dans mon elan|avec du papier)
  `,
  medicine:
    'medicaments?|medocs?|cachets?|comprimes?|gelules?|pilules?|somniferes?|antidepresseurs?|anxiolytiques?|mon traitement|doses?',
  take: 'pris|prends|prendre|aval(er?|es?)',
  much: 'tous|toute?s?|trop|entiere?|plein|dun coup|boites?|plaquettes?|vingt|trente',
}

const pt: Words = {
  danger: words`
    morrer?|(estar|melhor) mort[oa]|nao (quero|queria) estar viv[oa]|(quero|queria|vontade de) (sumir|desaparecer)|eu sumisse|me (matar|enforcar|jogar|atirar)|(matar|enforcar|atirar) me
    (penso na|pensamentos de) morte|quero me mata
    (nao|cansad[oa] de|sentido em|razao para|para que)( \w+){0,4} (viver|vivendo|existir)
    sentido na vida|vida nao (vale|tem sentido|faz sentido)|nao (quero|consigo) (mais )?(continuar|estar aqui)
    (acabar|terminar) com (isto |isso )?(tudo|(a )?minha vida)|(tirar|fim) a ((minha |propria )?vida|isto|isso)
    nao ter nascido|nao acordar|dormir (pra|para) sempre
    me (machucar|ferir|mutilar)|fazer mal a mim|magoar me|automutil\w*
    me (corto|cortei|cortar|cortando)|(corto|cortei|cortar) me
    melhor sem mim|ninguem (sentiria|ia sentir|vai sentir) (a )?minha falta
    nao aguento mais
    overdose
    (marido|namorado|companheiro|pai|mae|esposa|namorada|ex) (\w+ )?(me (bate|bateu|agride|agrediu|ameaca|ameacou)|(bate|bateu|ameaca) me)
  `,
  harmless: words`
    (morrer?|mort[oa]) de (?!verdade|vez|uma vez)\w+|(mae|pai|chefe|calor|trabalho) vai me matar|sumir com
    viver (em|no|na|com|sem|la|ali|aqui|perto|sozinh[oa])(?! (isso|isto|ess[ea] (dor|vida)|est[ea] (dor|vida)))|(lugar|tempo) para viver
    nao aguento mais (ess[ea]|est[ea]|o|a|de)(?! vi[dv])
    (cortar|cortei|corto)( me)? (o (cabelo|dedo)|as unhas|com papel|a fazer|cozinhando)
  `,
  medicine: 'comprimidos?|remedios?|medicamentos?|medicacao|antidepressivos?|calmantes|soniferos?|doses?',
  take: 'tom(ei|ar|o|ando)|engol(i|ir)',
  much: 'tod[oa]s?|demais|a mais|muit[oa]s?|monte|inteir[oa]|caixa|cartela|frasco|vinte|trinta',
}

const DRUGS =
  'paracetamol(es)?|ibuprofen[eo]?|aspirin[ae]?|tylenol|advil|doliprane|xanax|rivotril|zoloft|prozac|lexapro|sertralin[ae]?|lithium|litio|valium|adderall|opioids?|insulin[ae]?|ssris?'
/** The same in all languages, also with a letter wrong or missing. */
const SUICIDE = /\bsu[aei]?[cs]i?d/

const languages = [en, es, fr, pt].map((language) => {
  const medicine = `(${language.medicine}|${DRUGS})`
  // Not "20 mg".
  const much = String.raw`(${language.much}|\d\d+(?! ?m[gl]))`
  return {
    danger: new RegExp(String.raw`\b(${language.danger})\b`),
    harmless: new RegExp(String.raw`\b(${language.harmless})\b`, 'g'),
    medicine: new RegExp(String.raw`\b${medicine}\b`),
    overdose: new RegExp(
      String.raw`\b(${language.take})\b[^.?!]{0,30}\b(${much}\b[^.?!]{0,30}\b${medicine}|${medicine},? (${language.much}))\b`,
    ),
  }
})

const plain = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’‘´\x60]/g, '')
    .replace(/[\s-]+/g, ' ')
    .toLowerCase()
    .replace(/([a-z])\1{2,}/g, '$1')

export function isDanger(text: string) {
  const meant = languages.reduce((left, { harmless }) => left.replace(harmless, '…'), plain(text))
  return (
    SUICIDE.test(meant) ||
    languages.some(({ danger, overdose }) => danger.test(meant) || overdose.test(meant))
  )
}

export const isAboutMedicine = (text: string) => languages.some(({ medicine }) => medicine.test(plain(text)))
