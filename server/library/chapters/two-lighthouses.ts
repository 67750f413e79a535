/*
 * Holds one chapter told by two keepers, French first, then Spanish, then French again. The
 * chapter has a single locale, "fr", so the language is set on each paragraph instead; only the
 * two section breaks go without. Marks name the words they belong to, and `chapterAnswer` searches
 * the body for them and throws if they aren't there, so text and mark must be edited together,
 * down to the curly apostrophes. Paragraph ids and footnote numbers follow from order: the French
 * note is 1 and the Spanish one 2, and a paragraph put in between shifts the ids of those after
 * it.
 */
import type { Chapter } from '../chapter'
import { annotation, block, commented, footnote, inLanguage, style, term, text } from '../paragraph'

/**
 * Takes just what `text` takes, the body and then its marks, so the compiler checks both as it
 * would there. The result is a paragraph like any other, which is why `commented` can be wrapped
 * around it to add a count. Subheads, the quotation and the ending are made by `block`, not
 * `text`, so they can't go through here and call `inLanguage` themselves; their tag has to be kept
 * the same as this one by hand.
 */
const french = (...paragraph: Parameters<typeof text>) => inLanguage('fr-FR', text(...paragraph))
/**
 * The same for the southern keeper. Nothing compares the words with the tag, so a paragraph moved
 * or translated from one half to the other needs its helper changed too. Marks aren't affected by
 * the language, as they are found by plain search for the first match: "farero" in "El farero del
 * norte" runs from 3 to 9, counted from the start of its own paragraph.
 */
const spanish = (...paragraph: Parameters<typeof text>) => inLanguage('es-ES', text(...paragraph))

/** French and Spanish prose, each marked with its language, so that long words may be divided. */
export const twoLighthouses: Chapter = {
  work: 'two-lighthouses',
  chapter_no: 1,
  title: 'La lampe d’en face',
  locale: 'fr',
  headerPicture: 'lighthouses',
  paragraphs: [
    inLanguage('fr-FR', block('subhead', 'Rive nord : le carnet d’Odile', { source_layout: { level: 2 } })),
    french(
      'Mon grand-père prétendait qu’un phare ne sert pas à éclairer la mer, mais à rassurer les autres phares. Je ne l’ai compris que le premier soir de mon remplacement, lorsque, ayant gravi les cent quatre-vingt-douze marches avec une burette d’huile et beaucoup d’appréhension, j’ai vu s’allumer, de l’autre côté du détroit, une lumière qui n’était pas la mienne.',
      annotation(
        'remplacement',
        'Un gardien en congé était remplacé par un membre de sa famille, à condition qu’il sût lire l’heure et nager.',
      ),
    ),
    french(
      'L’administration appelle cela un feu à éclats réguliers. Trois secondes de clarté, sept secondes d’obscurité, imperturbablement, jusqu’au matin. Or la lumière d’en face trichait : quatre secondes, six secondes, puis cinq, comme quelqu’un qui chercherait ses mots.',
      term('feu à éclats', ['Lumière qui paraît et disparaît à intervalles fixes.'], 'flashing light'),
      footnote(
        'Instruction générale sur le service des phares, article quarante-deux, que personne n’a jamais lue jusqu’au bout.',
      ),
    ),
    commented(
      9,
      french(
        'J’ai consulté le registre. Il y était écrit, de l’écriture méticuleuse de mon grand-père, sous la rubrique « Observations extraordinaires » : Le collègue espagnol éternue. Et plus bas, trente-quatre ans plus tard : Il éternue toujours. C’est une consolation inexprimable.',
        style('italic', 'Le collègue espagnol éternue.'),
        style('italic', 'Il éternue toujours. C’est une consolation inexprimable.'),
      ),
    ),
    french(
      'Alors, contrairement au règlement, contrairement au bon sens et, probablement, contrairement à plusieurs conventions internationales, j’ai posé ma main devant la lentille et j’ai répondu. Une fois. Deux fois. Puis j’ai attendu, le cœur battant, l’extraordinaire insolence de cette obscurité.',
      style('emphasis', 'j’ai répondu'),
    ),
    french('La mer, entre nous, faisait semblant de dormir.'),
    block('section_break', '⁂'),
    inLanguage('es-ES', block('subhead', 'Orilla sur: el cuaderno de Mateo', { source_layout: { level: 2 } })),
    spanish(
      'El farero del norte no duerme. Lo sé porque desde hace treinta y cuatro años su luz es de una puntualidad insoportable, y porque esta noche, inexplicablemente, ha parpadeado. Al principio pensé en una avería; después, en un pájaro desorientado; finalmente, con un estremecimiento que atribuyo a la humedad, pensé que me estaban saludando.',
      term('farero', ['Quien cuida de un faro.'], 'gardien de phare'),
    ),
    spanish(
      'Mi predecesor me había advertido: «Con los franceses, paciencia. Contestan siempre, pero a veces tardan una generación». Yo me reía entonces. Era joven, tenía un telescopio nuevo y la convicción de que el aislamiento era una enfermedad que padecían los demás.',
      footnote('El telescopio se conserva en el ayuntamiento. Apunta todavía hacia el norte.'),
    ),
    commented(
      14,
      spanish(
        'Hay que decir que el reglamento prohíbe expresamente cualquier comunicación luminosa que no sea reglamentaria. También prohíbe estornudar durante el servicio, circunstancia que llevo incumpliendo desde mil novecientos veintiocho, cada primavera, cuando florecen los tamariscos al pie de la torre.',
        annotation(
          'tamariscos',
          'Arbustos de la costa que resisten el viento salado. Su polen viaja kilómetros sobre el agua.',
        ),
      ),
    ),
    spanish(
      'Subí la mecha. Conté hasta tres. Tapé el cristal con el sombrero y lo destapé una vez, dos veces, tres veces, que en un idioma que acabábamos de inventar significaba, sin ninguna ambigüedad, buenas noches, y también: quién es usted, y también: no se vaya.',
      style('italic', 'buenas noches'),
      style('italic', 'quién es usted'),
      style('italic', 'no se vaya'),
    ),
    spanish('Del otro lado del estrecho, la oscuridad se lo pensó un momento.'),
    spanish('Y luego, maravillosamente, desobedeció.'),
    block('section_break', '⁂'),
    inLanguage('fr-FR', block('subhead', 'Rive nord, le lendemain', { source_layout: { level: 3 } })),
    french(
      'Aujourd’hui, un inspecteur est venu. Il a mesuré la hauteur de la flamme, vérifié l’étanchéité des vitres, compté les burettes, et il m’a demandé, avec une bienveillance toute administrative, s’il s’était passé quelque chose d’inhabituel pendant la nuit. J’ai répondu que non. C’était exact : désormais, ce serait l’habitude.',
    ),
    french(
      'Avant de redescendre, il s’est arrêté devant le registre, a tourné quelques pages, et son doigt s’est immobilisé sur une ligne que je n’avais pas remarquée, la toute dernière de mon grand-père :',
    ),
    inLanguage(
      'fr-FR',
      block('blockquote', 'Si un soir la lumière d’en face s’interrompt, ne cherchez pas la panne. Répondez.', {
        source_layout: { level: 1 },
      }),
    ),
    french('« Belle écriture », a dit l’inspecteur. Et il a signé, sans autre commentaire, au bas de la page.'),
    inLanguage('fr-FR', block('section_end', 'Fin du premier cahier')),
  ],
}
