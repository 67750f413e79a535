import type { Chapter } from '../chapter'
import { chapterIdOf } from '../ids'
import {
  annotation,
  block,
  commented,
  footnote,
  type Mark,
  type Paragraph,
  ruby,
  style,
  term,
  text,
} from '../paragraph'
import { pictureInText } from '../pictures'

const chapter_id = chapterIdOf('type-museum', 1)
const room = (body: string, level = 2): Paragraph => block('subhead', body, { source_layout: { level } })
/** A block whose look follows from the layout it had in print. */
const set = (kind: string, body: string, source_layout: object, ...marks: readonly Mark[]) =>
  block(kind, body, { source_layout }, ...marks)

const entrance: readonly Paragraph[] = [
  set('author_matter', 'For everyone who ever dropped a full tray', { role: 'dedication' }),
  set('author_matter', 'A note before the doors open', { role: 'preface' }),
  block('epigraph', 'Nothing is so loud as a blank page that was meant.', {}),
  block('citation', 'Visitors’ book, first entry', { source_layout: { related_paragraph: 2 } }),
  commented(
    31,
    text(
      'The museum has one door, nine rooms and no paintings. What hangs on its walls are ways of setting words: a line that leans, a line that waits, a line so small that you must stand on your toes to be ignored by it. Ines Varga, once a compositor and now the keeper of the keys, says that people come in asking for the exhibits and go out having been read by them.',
      style('drop_cap', 'T'),
      term('Ines Varga', ['Keeper of the museum.', 'She set type by hand until the presses stopped.']),
      annotation('compositor', 'Someone who set type by hand, letter by letter, upside down and from left to right.'),
    ),
  ),
]

const roomOfLetters: readonly Paragraph[] = [
  room('Room One: letters that behave differently', 1),
  text(
    'On our 5th shelf a word may be italic, or stressed, or bold, or underlined; it may be H2O below the line and x3 above it.',
    style('italic', 'italic'),
    style('emphasis', 'stressed'),
    style('bold', 'bold'),
    style('underline', 'underlined'),
    style('sub', '2'),
    style('sup', 'th'),
    style('sup', '3'),
  ),
  text(
    'The sign reads Mind the Ink in small capitals, Do Not Lick in large ones, and Whisper in neither. The abbreviation NB hangs by a thread.',
    style('small_caps', 'Mind the Ink'),
    style('caps', 'Do Not Lick', 'upper'),
    style('caps', 'Whisper', 'lower'),
    style('abbreviation', 'NB'),
  ),
  text(
    'One word is rust, one is spread out, one is large and one is small. Beside them a typewriter, a Garamond, a plain hand, a love letter and a Proclamation argue about who is the most readable.',
    style('color', 'rust', '#b85a28'),
    style('tracking', 'spread out', '0.2'),
    style('relative_size', 'large', '1.4'),
    style('relative_size', 'small', '0.7'),
    style('typeface', 'typewriter', 'monospace'),
    style('typeface', 'Garamond', 'serif'),
    style('typeface', 'plain hand', 'sans_serif'),
    style('typeface', 'love letter', 'cursive'),
    style('typeface', 'Proclamation', 'blackletter'),
  ),
  text(
    'In the case: an act of joined letters, a quest of older ones, and an office where nothing touches. The price, 12 000 crowns, may not be broken; neither may the twenty-first.',
    style('letterform', 'act', 'discretionary_ligature'),
    style('letterform', 'quest', 'historical_ligature'),
    style('letterform', 'office', 'no_ligature'),
    style('no_break', '12 000 crowns'),
    style('no_break', 'twenty-first'),
  ),
  text(
    'Visitors from Kyoto and Xi’an leave their own labels: 活字 with its reading, 𠮷野 with a note on a rare character, 静かに with dots for emphasis, and 印刷所 with a remark in two small lines.',
    ruby('活字', 'かつじ'),
    ruby('𠮷', 'よし', 'gaiji_note'),
    style('bouten', '静かに'),
    style('warichu', '印刷所', '昔は紙屋／今は博物館'),
    style('language', '活字', 'ja'),
    style('language', '静かに', 'ja'),
  ),
  block('inline_glyph', pictureInText('seal', 'The museum’s seal')),
]

const roomOfVoices: readonly Paragraph[] = [
  room('Room Two: voices'),
  set('stage_direction', 'A compositor’s bench. Two cases of type. Night.', {}),
  set('speaker', 'UPPER CASE', {}),
  set('speech', 'I begin every sentence.', {}),
  set('speaker', 'LOWER CASE', {}),
  set('speech', 'And who, may I ask, gets it home?', {}),
  block('verse_speech', 'We were lead, and we were light,\nwe were read by candlelight;', { indent_level: 1 }),
  block(
    'verse',
    'now we lie in wooden rows,\n   dreaming of the words we chose,\n      and the drawer will never close.',
    {},
  ),
  room('Letters received', 3),
  set('document', 'To the Keeper of the Museum', { role: 'heading' }),
  set('document', '3 November', { role: 'date' }),
  set('document', 'Madam, I return the comma that I borrowed in my youth. It has served three marriages and a will.', {
    level: 1,
  }),
  set('document', 'With a full stop,', { role: 'closing' }),
  set('document', 'A. Reader', { role: 'signature' }),
  set('blockquote', 'My teacher used to say that her teacher said:', { level: 1 }),
  set('blockquote', 'whoever quotes deeply must indent deeply.', { level: 3 }),
  set('citation', 'The Lesser Book of Margins', { role: 'title' }),
]

const roomOfLists: readonly Paragraph[] = [
  room('Room Three: lists and frames'),
  set('list_item', 'Look.', { role: 'ordered', label: '1.' }),
  set('list_item', 'Look again, from the other side of the page, where the letters have left their small hills.', {
    role: 'ordered',
    label: '2.',
  }),
  set('list_item', 'a hill made by an o', { role: 'unordered', label: '–', level: 1 }),
  set('list_item', 'a hill made by a full stop, which is the highest', { role: 'unordered', label: '–', level: 1 }),
  set('list_item', 'Widow', { role: 'term' }),
  set('list_item', 'The last line of a paragraph, alone on a new page.', { role: 'definition' }),
  block('frame', 'Please touch. The exhibits were made by touching.'),
  set('paragraph', 'Set with a first indent of three ems, for readers who like a run-up.', { first_indent: 3 }),
  set(
    'paragraph',
    'Set with a hanging indent: the first line stands at the door and the others wait inside, out of the rain.',
    {
      hanging_indent: 2,
    },
  ),
  set('paragraph', 'down\nthe stairs\nstep by step\nto the press', { line_indents: [0, 1.5, 3, 4.5] }),
]

const translatedTable = 'Día | Sala | Visitantes\nLunes | cerrada | 0\nMartes | Uno | 14\nMiércoles | Dos | 9'
const openingDays = {
  caption: 'Opening days',
  headers: [['Day', 'Room', 'Visitors']],
  rows: [
    ['Monday', 'closed', { text: '0', align: 'end' }],
    ['Tuesday', 'One', { text: '14', align: 'end' }],
    ['Wednesday', 'Two', { text: '9', align: 'end' }],
  ],
}

const roomOfTables: readonly Paragraph[] = [
  room('Room Four: tables'),
  block('table', '', { table: openingDays }, footnote('Counted by the doorbell, which sometimes rings by itself.')),
  block('table', translatedTable, { table: openingDays }),
  block('table', '', {
    table: {
      caption: 'A case of type, with room for what is used most',
      rows: [
        [{ text: 'e', colspan: 2, rowspan: 2, align: 'center' }, 'a', 'o', 'n', 'ffi'],
        ['t', 'i', 's', 'ffl'],
        [{ text: 'Boxes for capitals', is_header: true, colspan: 6, align: 'center' }],
      ],
    },
  }),
  block('seating_chart', '', {
    table: { caption: 'Dinner of the punctuation marks', rows: [['?', '!'], ['—', '…'], [{ text: ';', colspan: 2 }]] },
  }),
]

const roomOfPictures: readonly Paragraph[] = [
  room('Room Five: pictures'),
  text(pictureInText('press', 'A hand press with its lever raised')),
  set('caption', 'Fig. 1', { role: 'figure_number' }),
  set('caption', 'The press, asleep. It wakes for proofs.', {}),
  block(
    'media_group',
    `${pictureInText('press', 'The press')}${pictureInText('type-case', 'A case of type')}Side by side, as they stood.`,
  ),
  set(
    'media_group',
    `${pictureInText('type-case', 'The case')}Fig. 2${pictureInText('letter-a', 'The letter')}The largest letter was cut from a door.`,
    {
      media_layout: [
        {
          axis: 'row',
          children: [
            { run: 0, weight: 2 },
            { axis: 'column', children: [{ run: 2 }, { run: 1, role: 'figure_number' }] },
          ],
        },
        { run: 3, role: 'caption' },
      ],
    },
  ),
  set(
    'media_group',
    `${pictureInText('type-case', 'A case of type')}The case came from a newspaper that printed only good news and closed within the year. Some drawers still hold exclamation marks. The keeper counts them every spring, and every spring there is one more than before.`,
    { role: 'float_start' },
  ),
  set(
    'media_group',
    `The lever of the press is worn on one side only, since nobody ever pushed it back in anger. Put your hand there and you will find that it fits, whoever you are.${pictureInText('press', 'The press')}`,
    { role: 'float_end' },
  ),
  set(
    'media_group',
    `${pictureInText('letter-a', 'A')}ncient books began with a letter so large that there was hardly room for the story. It was not vanity. The reader had walked a long way, and needed somewhere to sit down first.`,
    { role: 'drop_cap' },
  ),
  set(
    'media_group',
    `Stamped ${pictureInText('seal', 'seal')} and stamped ${pictureInText('seal', 'seal')} again, to be sure.`,
    {
      role: 'inline',
    },
  ),
]

const roomOfFixedText: readonly Paragraph[] = [
  room('Room Six: text that will not flow'),
  block('preformatted', 'proof  no. 7\n  corrected by   moonlight\n    (see over)   ->   ->   ->   ->   ->   ->'),
  set('preformatted', 'FOURLETTERSATATIME', { role: 'fixed_characters', measure: 4 }),
  set('columns', 'Left hand. Right hand.', {
    columns: ['The left hand holds the stick and never looks.', 'The right hand picks the letters and never rests.'],
  }),
  set('formula', 'words kept / words set', { columns: ['words kept', 'words set'] }),
  block('formula', pictureInText('root-formula', 'The diagonal of a page: d is the root of w squared plus h squared')),
  set(
    'vertical',
    '雨夜排字\n檐下灯一盏\n第12页未完',
    { measure: 8 },
    style('tcy', '12'),
    style('warichu', '灯', '豆油／棉芯'),
  ),
  set('vertical', '由左至右\n亦可成行', { direction: 'vertical-lr', measure: 6 }),
  set('original_page', '', { label: '[ p. 114 ]' }),
]

const roomOfPauses: readonly Paragraph[] = [
  room('Room Seven: pauses'),
  text('A pause may be a line.'),
  block('rule', ''),
  text('A pause may be a sign.'),
  set('section_break', '', { label: '❦' }),
  text('A pause may be nothing at all, twice as high as you expect.'),
  set('section_break', '', { role: 'blank', space_before: 1, space_after: 1 }),
  text('Then the text goes on, as if it had only drawn breath.'),
]

const tablesAt = [entrance, roomOfLetters, roomOfVoices, roomOfLists].flat().length
const picturesAt = tablesAt + roomOfTables.length
const wayToTables = 'The table of opening days hangs in Room Four, as you will remember.'

const roomOfDoors: readonly Paragraph[] = [
  room('Room Eight: doors'),
  block('external_media_ref', 'The sound of the press', {
    link: { label: 'The sound of the press, recorded in the last week', url: 'https://sounds.varnel.example/press' },
  }),
  block('internal_jump', '[Back to the entrance]', {
    link: { label: 'Back to the entrance', target_chapter_id: chapter_id, target_paragraph_index: 0 },
  }),
  block('internal_jump', 'If the letters have tired you, the pictures are two rooms back.', {
    link: { label: 'To the pictures', target_chapter_id: chapter_id, target_paragraph_index: picturesAt },
  }),
  block('internal_jump', wayToTables, {
    link: {
      target_chapter_id: chapter_id,
      target_paragraph_index: tablesAt,
      source_start_offset: wayToTables.indexOf('Room Four'),
      source_end_offset: wayToTables.indexOf(','),
    },
  }),
]

const roomOfDirections: readonly Paragraph[] = [
  room('Room Nine: the other direction', 5),
  set(
    'paragraph',
    'هنا يبدأ السطر من حيث ينتهي غيره.',
    { direction: 'rtl' },
    style('language', 'هنا يبدأ السطر', 'ar'),
  ),
  block('paragraph', 'This line keeps to the middle,', { align: 'center' }),
  block('paragraph', 'and this one leaves last.', { align: 'end' }),
  block('section_end', 'Closed on Mondays'),
]

/** One paragraph for each kind of block and each style that the reader can draw. */
export const typeMuseum: Chapter = {
  work: 'type-museum',
  chapter_no: 1,
  title: 'The Museum of Set Type',
  locale: 'en',
  paragraphs: [
    ...entrance,
    ...roomOfLetters,
    ...roomOfVoices,
    ...roomOfLists,
    ...roomOfTables,
    ...roomOfPictures,
    ...roomOfFixedText,
    ...roomOfPauses,
    ...roomOfDoors,
    ...roomOfDirections,
  ],
}
