import { useState } from 'preact/hooks'
import { BookStarRow } from '../../../common/comments/star-row'
import { VarnelWorkHeader } from '../../../common/works/work-header'
import { VarnelWorkRow } from '../../../common/works/work-row'
import { coverPicture } from '../pictures'
import { useSample } from '../sample'
import { Row, Stack } from '../specimen'

/** From one word to more than three lines, with a last character or a long word that wants a smaller size. */
const titles = [
  ['zh-Hans', '足秤'],
  ['zh-Hans', '渡口的旧账本。'],
  ['zh-Hans', '上门开锁，二十四小时，风雨无阻，童叟无欺，谢绝还价，概不赊账，欢迎回头'],
  ['ja', '猫と暮らす家の、音のない午後について'],
  ['en', 'Underfoot'],
  ['en', 'Incomprehensibilities of a Dictionary'],
  ['ar', 'المرأة التي قاست الضباب'],
  ['th', 'ผู้หญิงที่วัดหมอกริมแม่น้ำ'],
] as const

export default function Works() {
  const { person, sentence, title } = useSample()
  const [rating, setRating] = useState(3)
  const [expansion, setExpansion] = useState(1)
  const data = {
    author: person,
    authorVerified: true,
    rating: 4.3,
    tags: ['悬疑', '连载中', 'Novel'],
  }
  return (
    <Stack>
      {titles.map(([locale, text], number) => (
        <VarnelWorkHeader
          key={text}
          data={{ ...data, title: text, titleLocale: locale, sourceLocale: locale, coverUrl: coverPicture(number) }}
        />
      ))}
      <Row name="as it unfolds">
        <input
          type="range"
          min={0}
          max={1}
          step={0.01}
          value={expansion}
          aria-label="expansion"
          onInput={({ currentTarget }) => setExpansion(currentTarget.valueAsNumber)}
        />
      </Row>
      <VarnelWorkHeader expansion={expansion} data={{ ...data, title, coverUrl: coverPicture(2) }} />
      <VarnelWorkHeader data={{ title, author: person, authorVerified: false, tags: [] }} />
      <VarnelWorkRow title={title} author={person} summary={sentence} coverUrl={coverPicture(3)} onTap={() => {}} />
      <BookStarRow rating={rating} onChanged={setRating} />
    </Stack>
  )
}
