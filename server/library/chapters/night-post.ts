import type { Chapter } from '../chapter'
import { annotation, commented, footnote, style, term, text } from '../paragraph'

/** English prose, as plain as most chapters are. */
export const nightPost: Chapter = {
  work: 'night-post',
  chapter_no: 1,
  title: 'The Letter for Nobody',
  locale: 'en',
  paragraphs: [
    commented(
      64,
      text(
        'The night post left Harrow Junction at ten minutes past eleven, and in nineteen years it had never once arrived. This was not a complaint. The timetable gave its destination as “the last address”, and since there was always another letter, there was always another address, and the train, which was conscientious, went on.',
        term('The night post', ['A mail train of three carriages.', 'It stops for letters, not for people.']),
      ),
    ),
    text(
      'Wilhelmina Stroud sorted the mail in the second carriage. She had a green lamp, a stool with one short leg, and a wall of two hundred pigeonholes, each with a brass label that she polished on Thursdays. She could sort by town, by street and by handwriting, and when all three failed she sorted by weight of heart, which is a thing you can feel in an envelope if you hold it by the corners.',
      annotation(
        'pigeonholes',
        'Small open boxes in rows, one for each place on the line. A quick sorter filled sixty a minute.',
      ),
    ),
    text('“People think a letter is heavy because of the paper,” she told the new boy. “It’s the pauses.”'),
    text(
      'The new boy was called Tom Ashby. He was fifteen, he had lied about being sixteen, and he had been given the job of hanging out of the door with a hooked pole to catch the mailbags that the village stations hung beside the track. He had caught eleven and missed one. The one he had missed was still going round in his head, opening and opening, snowing envelopes over a turnip field.',
      term('Tom Ashby', ['The new boy. He says that he is sixteen.']),
      footnote('The farmer answered fourteen of them himself, and by all accounts answered them well.'),
    ),
    text('At a quarter to one, between Little Marrow and the viaduct, Miss Stroud stopped sorting.'),
    text('“That’s odd,” she said.'),
    text(
      'It was a square envelope, cream, sealed with a drop of ordinary candle wax. There was a stamp, correctly placed. There was a return address, so blurred that it might have been a county or a cough. And in the middle, where the name should be, someone had written in a firm and friendly hand: Nobody.',
      style('italic', 'Nobody'),
    ),
    text('Tom looked at it for some time. “Is it a joke?”'),
    text(
      '“The post doesn’t carry jokes. It carries letters, and some of the letters have jokes in them. That’s the sender’s affair.” She turned the envelope over, and over again. “There’s a stamp on it. If there’s a stamp on it, it’s delivered. So the question is only where.”',
    ),
    text('She tried the corners. Tom saw her face change, the way a room changes when someone has just left it.'),
    text('“How heavy?” he asked.'),
    text('“Here,” said Miss Stroud. “You’d better learn.”'),
    commented(
      12,
      text(
        'He took it by the corners as she had shown him. At first it weighed what an envelope weighs. Then the train leaned into the long curve before the river, the lamp swung, and he felt it: a long silence, carefully folded, and inside the silence something that was not sad at all, only very used to waiting. It was like holding the end of a rope and knowing, without a tug, that there was a boat on it.',
        style('emphasis', 'only very used to waiting'),
      ),
    ),
    text('“Somebody wrote to nobody,” he said slowly, “because nobody was who they had.”'),
    text('“Go on.”'),
    text('“So it isn’t for no one. It’s for whoever it turns out to be.”'),
    text(
      'Miss Stroud took off her spectacles and polished them, though it was only Tuesday. Behind her the two hundred brass labels shivered together as they came onto the viaduct, and for the length of the bridge there was no ground under the night post at all, only air, and a good way down, the river going the other way with the moon in it.',
    ),
    text(
      '“Nineteen years,” she said. “I’ve had three of these. The first I sent back. The second I kept in a drawer until I was ashamed of the drawer. The third I opened.”',
    ),
    text('“That’s against the law,” said Tom, who had recently become interested in laws.'),
    text('“It was addressed to nobody. I was having the sort of year in which I felt I qualified.”'),
    text('“What did it say?”'),
    text(
      'The whistle went. Ahead, small and yellow, was the lamp of Upper Marrow halt, and beside it on its iron arm the next bag, swinging a little, as if someone had only just let go. Tom ought to have been at the door already. He picked up the hooked pole and stood there with the pole in one hand and the letter in the other, and the cold came in and turned all the pages in the carriage at once.',
      footnote('A halt is a station too small to have a name of its own; it borrows one from the nearest hill.'),
    ),
    text(
      '“It said: I have kept you a chair,” said Miss Stroud. “And there was an address.”',
      style('italic', 'I have kept you a chair'),
    ),
    text('“Did you go?”'),
    text('“Mind the bag,” said Miss Stroud.'),
    text(
      'He leaned out into the dark. The bag came at him like a thing remembered, and he caught it, cleanly, for the twelfth time; and it was only when he had hauled it in, and slammed the door, and stood there laughing with his hair on end, that he saw that his other hand was empty.',
    ),
    text(
      'They looked for it until the sky turned grey. They looked under the stool and behind the pigeonholes and in the cuffs of Tom’s trousers. Then Miss Stroud sat down, wrote a line in the register of losses, looked at it, crossed out the word lost, and wrote above it, very small, in her sorting hand, delivered.',
      style('italic', 'lost'),
      style('italic', 'delivered'),
    ),
  ],
}
