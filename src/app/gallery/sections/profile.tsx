/*
 * Renders the profile rows: statistics, two highlights and two works. The pairs set a filled-in
 * case against a sparse one, such as a work with a long summary and a language against one with
 * neither.
 */
import { ReaderHighlight } from '../../../api/reader/highlight'
import { MyWorksRow } from '../../../ui/profile/my-works-row'
import { NotesHighlightsRow } from '../../../ui/profile/notes-highlights-row'
import { ProfileStatRow } from '../../../ui/profile/profile-stat-row'
import { useSample } from '../sample'
import { Stack } from '../specimen'

export default function Profile() {
  const { title, sentence, words, short } = useSample()
  // Common to both highlights. The spread comes first, so the fields after it win: the second
  // highlight replaces the locale with null. Only the first has a note.
  const highlight = {
    selected_text: sentence,
    work_title: title,
    chapter_no: 3,
    chapter_title: short,
    source_locale: 'ja',
    created_at: '2026-01-02T03:04:05Z',
    available: true,
  }
  const open = () => {}
  // The statistics are computed from their place: 5, 42, 79 and 116.
  return (
    <Stack>
      <ProfileStatRow
        items={words.slice(0, 4).map((label, place) => ({ label, value: String(place * 37 + 5), onTap: open }))}
      />
      <NotesHighlightsRow highlight={ReaderHighlight({ ...highlight, note_body: sentence })} onTap={open} />
      <NotesHighlightsRow
        highlight={ReaderHighlight({ ...highlight, anchor_status: 'orphaned', source_locale: null })}
        onTap={open}
      />
      <MyWorksRow
        work={{ title, creatorSummary: sentence.repeat(3), sourceLocale: 'th', chapterCount: 12 }}
        status="reviewing"
        onTap={open}
      />
      <MyWorksRow
        work={{ title: sentence, creatorSummary: '', sourceLocale: null, chapterCount: 1 }}
        status="draft"
        onTap={open}
      />
    </Stack>
  )
}
