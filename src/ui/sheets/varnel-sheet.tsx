import type { ReadonlySignal } from '@preact/signals'
import type { ComponentType } from 'preact'
import { navigator } from '../../navigation/navigator'
import type { PageController } from '../../navigation/page-controller'
import type { Length } from '../theme/length'
import { ConfirmBody, type ConfirmTexts } from './confirm-body'
import { OptionsBody, type OptionsContent } from './options-body'
import { VarnelSheetRoute } from './varnel-sheet-route'

export interface SheetContentProps<R> {
  /** Closes the sheet, also when others lie over it, and hands the result to whoever opened it. */
  readonly close: (result?: R) => void
}

interface Closing {
  /** Takes the sheet away when it turns true; when it is true already, none is opened. */
  readonly closeWhen?: ReadonlySignal<boolean>
}

interface Size {
  /** For content that is loaded or searched, so that the sheet stands still. Others are as high as their content. */
  readonly height?: Length
  /** Around the content, as in a style sheet. */
  readonly padding?: string
}

interface Controlled {
  /** Made for this sheet: closes with it, and is asked before back closes the sheet. */
  readonly controller?: PageController
}

export interface SheetOptions extends Closing, Size, Controlled {
  /** False leaves closing the sheet to its content alone. */
  readonly dismissible?: boolean
  /** While it is true, the reader cannot close the sheet. */
  readonly locked?: ReadonlySignal<boolean>
}

export interface RouteSheetOptions extends Closing, Size, Controlled {
  readonly bottomSafeArea?: boolean
  readonly canDismiss?: () => boolean
}

interface Presentation extends RouteSheetOptions {
  readonly enterTime: number
}

const bodyPadding = '32px 20px 20px'

function present<R>(Content: ComponentType<SheetContentProps<R>>, options: Presentation): Promise<R | undefined> {
  const { closeWhen, controller, canDismiss = () => true, ...look } = options
  return navigator.show<R>({
    kind: 'sheet',
    closeWhen,
    controller,
    handleBack: () => !canDismiss() || (controller?.handleBack() ?? false),
    view: (entry) => (
      <VarnelSheetRoute {...look} entry={entry} canDismiss={canDismiss}>
        <Content close={(result) => navigator.close(entry, result)} />
      </VarnelSheetRoute>
    ),
  })
}

/**
 * The one way to open a sheet. Every promise ends with the sheet, with nothing when the reader dismissed it.
 *
 *     const rating = await VarnelSheet.show<number>(({ close }) => <Stars onPick={close} />, { padding: '32px 20px' })
 */
export const VarnelSheet = {
  show<R = void>(
    Content: ComponentType<SheetContentProps<R>>,
    { dismissible = true, locked, ...options }: SheetOptions = {},
  ): Promise<R | undefined> {
    return present(Content, { ...options, canDismiss: () => dismissible && !locked?.peek(), enterTime: 250 })
  },

  /** For a sheet that is a small page of its own, with a controller. */
  showAsRoute<R = void>(
    Content: ComponentType<SheetContentProps<R>>,
    options: RouteSheetOptions = {},
  ): Promise<R | undefined> {
    return present(Content, { ...options, enterTime: 400 })
  },

  /** True when the reader agreed. */
  confirm({ closeWhen, ...texts }: ConfirmTexts & Closing): Promise<true | undefined> {
    return VarnelSheet.show<true>(
      ({ close }) => <ConfirmBody {...texts} onConfirm={() => close(true)} onCancel={() => close()} />,
      { closeWhen, padding: bodyPadding },
    )
  },

  /** The value that the reader picked. */
  options<T>({ closeWhen, ...content }: OptionsContent<T> & Closing): Promise<T | undefined> {
    return VarnelSheet.show<T>(({ close }) => <OptionsBody {...content} onPick={close} />, {
      closeWhen,
      padding: bodyPadding,
    })
  },
}
