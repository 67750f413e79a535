import { RowCard } from '../../common/authoring/row-card'
import { SectionHeader } from '../../common/authoring/section-header'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelFormat } from '../../text/format'
import { VarnelSelectionPageText } from '../../text/groups/create-center/selection-text'
import { useText } from '../../text/use-text'
import { VarnelButton } from '../../ui/controls/varnel-button'
import { VarnelPressable } from '../../ui/controls/varnel-pressable'
import { VarnelIcon } from '../../ui/icons/varnel-icon'
import { VarnelPage } from '../../ui/page/varnel-page'
import { Seal } from './entry-cards'
import { mostBytes, mostFiles, SelectionController } from './selection-controller'
import styles from './selection-page.module.css'

type Props = PageProps<SelectionController>

function SelectionPage({ controller }: Props) {
  const text = useText(VarnelSelectionPageText)
  const count = controller.files.value.length
  const isAttached = count > 0 && controller.canAttach.value
  return (
    <VarnelPage title={text.title} backLabel={text.back} gap={24}>
      <section class={styles.hero}>
        <Seal size={52} />
        <h2 class={styles.heading}>{text.heroTitle}</h2>
        <ul class={styles.points}>
          {[text.point1, text.point2, text.point3].map((point) => (
            <li key={point}>
              <VarnelIcon name="check" size={16} color="var(--accent)" />
              {point}
            </li>
          ))}
        </ul>
      </section>
      <section class={styles.section}>
        <SectionHeader title={text.emailTitle} />
        <div class={styles.address}>
          <span class={styles.name}>{controller.address}</span>
          <VarnelButton
            label={text.copy}
            variant="neutral"
            size="small"
            onPressed={() => void controller.copyAddress()}
            data-key="selection-copy"
          />
        </div>
      </section>
      <section class={styles.section}>
        <SectionHeader title={text.attachmentsTitle} trailing={text.optional} />
        <Files controller={controller} />
        <p class={styles.hint} role="status">
          {count > 0 && !isAttached
            ? text.attachmentsByHand
            : text.attachmentsHint({ size: VarnelFormat.bytes(mostBytes) })}
        </p>
      </section>
      <VarnelButton
        label={isAttached ? text.contactWithFiles({ count }) : text.contact}
        size="large"
        leadingIcon="edit"
        loading={controller.isContacting.value}
        onPressed={() => void controller.contact()}
        data-key="selection-contact"
      />
    </VarnelPage>
  )
}

function Files({ controller }: Props) {
  const text = useText(VarnelSelectionPageText)
  const files = controller.files.value
  const pick = () => void controller.pick()
  if (files.length === 0) {
    return (
      <VarnelPressable class={styles.drop} aria-label={text.addFile} onTap={pick} data-key="selection-add-file">
        <span class={styles.add}>
          <VarnelIcon name="plus" size={20} color="currentColor" />
          {text.addFile}
        </span>
        <span class={styles.hint}>{text.addFileHint}</span>
      </VarnelPressable>
    )
  }
  return (
    <RowCard>
      {files.map((file) => (
        <div key={`${file.name}.${file.size}`} class={styles.file}>
          <VarnelIcon name="note" size={20} color="var(--text-secondary)" />
          <span class={styles.words}>
            <span class={styles.name}>{file.name}</span>
            <span class={styles.hint}>{VarnelFormat.bytes(file.size)}</span>
          </span>
          <VarnelButton
            label={text.removeFile}
            semanticLabel={text.removeFileSemantic({ name: file.name })}
            variant="plain"
            size="small"
            onPressed={() => controller.remove(file)}
          />
        </div>
      ))}
      {files.length < mostFiles && (
        <VarnelPressable class={styles.file} onTap={pick} aria-label={text.addMore} data-key="selection-add-more">
          <VarnelIcon name="plus" size={20} color="var(--text-secondary)" />
          <span class={styles.words}>{text.addMore}</span>
          <span class={styles.hint}>{text.fileCount({ count: files.length })}</span>
        </VarnelPressable>
      )}
    </RowCard>
  )
}

export default pageModule({ page: SelectionPage, controller: () => new SelectionController() })
