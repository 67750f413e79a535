import { useLayoutEffect } from 'preact/hooks'
import { type PageProps, pageModule } from '../../navigation/route'
import { VarnelRootText } from '../../text/groups/app/root-text'
import { VarnelSplashPageText } from '../../text/groups/app/splash-text'
import { useText } from '../../text/use-text'
import { VarnelPageState } from '../../ui/states/varnel-page-state'
import { VarnelSpinner } from '../../ui/states/varnel-spinner'
import { endFirstPicture } from './first-picture'
import { SplashController } from './splash-controller'
import styles from './splash-page.module.css'

/** Lies under the first picture until something keeps the app from opening. */
function SplashPage({ controller }: PageProps<SplashController>) {
  const text = useText(VarnelSplashPageText)
  const { environmentRetry } = useText(VarnelRootText)
  const error = controller.errorMessage.value
  useLayoutEffect(() => {
    if (error !== null) endFirstPicture()
  }, [error])
  return (
    <main class={styles.page}>
      <h1 class={styles.title}>{text.title}</h1>
      <p class={styles.description}>{text.description}</p>
      {error === null ? (
        <VarnelSpinner size={24} />
      ) : (
        <VarnelPageState
          compact
          drawing="moon"
          title={error}
          action={{ label: environmentRetry, onPress: controller.checkSession }}
        />
      )}
    </main>
  )
}

export default pageModule({
  page: SplashPage,
  controller: () => new SplashController(),
})
