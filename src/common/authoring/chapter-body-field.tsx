import type { Signal } from '@preact/signals'
import { useRef } from 'preact/hooks'
import { ChapterIllustrations, type EditedText } from '../../core/chapter-illustrations'
import type { TextElement } from '../../ui/input/text-control'
import { VarnelInput, type VarnelInputProps } from '../../ui/input/varnel-input'
import styles from './authoring.module.css'
import { ChapterIllustrationStrip } from './chapter-illustration-strip'
import { type ChapterImages, mostIllustrations } from './chapter-images'
import type { ChosenPicture } from './pick-picture'

/** However many characters a chapter may have, no more of them may be Chinese. */
export const mostHanInChapter = 10_000

type FieldProps = Pick<VarnelInputProps, 'hint' | 'maxLength' | 'maxHan' | 'minLines' | 'maxLines' | 'plain'>

interface ChapterBodyFieldProps extends FieldProps {
  readonly text: Signal<string>
  readonly images: ChapterImages
  readonly enabled: boolean
  /** Of the field and, with more behind it, of the pictures. */
  readonly keyPrefix: string
  /** Takes down a new picture where the text is kept on the device. */
  readonly onPicture?: (digest: string, picture: ChosenPicture) => void
}

/** The words stand out from what only names a picture. */
const drawReferences = (text: string) =>
  ChapterIllustrations.parted(text).map((part, index) => (
    <span key={index} class={index % 2 === 1 ? styles.reference : undefined}>
      {part}
    </span>
  ))

/** The text of a chapter with the pictures in it: a new one comes where the caret is. */
export function ChapterBodyField({ text, images, enabled, keyPrefix, onPicture, ...field }: ChapterBodyFieldProps) {
  const element = useRef<TextElement>(null)
  const digests = images.illustrationsOf(text.value)

  const read = (): EditedText => {
    const end = text.peek().length
    const { selectionStart, selectionEnd } = element.current ?? {}
    return { text: text.peek(), start: selectionStart ?? end, end: selectionEnd ?? end }
  }

  const add = async () => {
    const edited = await images.insert(read, onPicture)
    if (!edited) return
    text.value = edited.text
    if (!element.current) return
    element.current.value = edited.text
    element.current.setSelectionRange(edited.start, edited.end)
  }

  const remove = (digest: string) => {
    text.value = images.remove(text.peek(), digest)
  }

  return (
    <div class={styles.body}>
      <VarnelInput
        maxHan={mostHanInChapter}
        {...field}
        text={text}
        enabled={enabled}
        textStyle="400 var(--serif-text3)"
        drawn={digests.length > 0 && field.maxLines === null ? drawReferences : undefined}
        inputRef={element}
        data-key={`${keyPrefix}-body-input`}
      />
      <ChapterIllustrationStrip
        digests={digests}
        pictureOf={images.illustration}
        keyPrefix={`${keyPrefix}-illustration`}
        isUploading={images.isUploading.value}
        error={images.error.value}
        onAdd={enabled && digests.length < mostIllustrations ? () => void add() : undefined}
        onRemove={enabled ? remove : undefined}
      />
    </div>
  )
}
