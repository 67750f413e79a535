import { PersonalLibraryReaderArgs } from '../../common/route-arguments/personal-library-reader-args'
import { ReaderRouteArgs } from '../../common/route-arguments/reader-route-args'
import { awaitedCode } from '../../core/storage/awaited-code'
import type { LocalStorageService } from '../../core/storage/local-storage-service'
import { type ReaderResume, readerResume } from '../../core/storage/reader-resume'
import { navigator } from '../../navigation/navigator'
import { type Destination, destination } from '../../navigation/route'
import { SplashBootGuard } from './splash-boot-guard'

const readerOf = ({ id, personal }: ReaderResume): Destination =>
  personal
    ? destination('/shelf/personal-library/reader', new PersonalLibraryReaderArgs(id))
    : destination('/reader', new ReaderRouteArgs(id))

/** What opens over the main page: what an address names, else the sign-in or the book that was open when the app went away. */
export function startPlace(storage: LocalStorageService): Destination | null {
  const address = SplashBootGuard.startAddress
  const resume = storage.readRecord(readerResume)
  const signIn = storage.readRecord(awaitedCode) && destination('/login')
  return (address && navigator.destinationOf(address)) || signIn || (resume && readerOf(resume))
}

/** Whether the next start without an address begins elsewhere than at the first tab. */
export const leadsAway = (storage: LocalStorageService): boolean =>
  storage.onboardingPending || storage.readRecord(awaitedCode) !== null || storage.readRecord(readerResume) !== null
