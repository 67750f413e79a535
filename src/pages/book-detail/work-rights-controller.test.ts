import { beforeEach, expect, it, vi } from 'vitest'
import { works } from '../../../server/library/library'
import { createLocalServer, type LocalServer } from '../../../server/local-server'
import { readerWorkApi } from '../../api/works/reader-work-api'
import { signInTestReader, startTestDevice } from '../../common/test-device'
import { find } from '../../core/registry'
import { pickFile } from '../../platform/pick-file'
import { VarnelInlineError } from '../../text/inline-error'
import { WorkRightsController, type WorkRightsMode } from './work-rights-controller'

// Only the picker is replaced. The rest of the module stays real, so an accepted file is truly
// read.
vi.mock('../../platform/pick-file', async (original) => ({ ...(await original<object>()), pickFile: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
const { id: workId } = works().find(({ attribution }) => attribution === 'unclaimed')!
/**
 * The ending in capitals also checks that the kind of a file is found whatever its case.
 */
const contract = new File(['%PDF-1.7 we agree'], 'Vertrag.PDF')
let server: LocalServer

beforeEach(async () => {
  server = createLocalServer()
  await signInTestReader(await startTestDevice(server.fetch))
})

/**
 * Each file is queued just before the addProof that takes it, and awaited, because a second choice
 * during an upload would be turned away.
 */
async function request(mode: WorkRightsMode, ...files: File[]) {
  const controller = new WorkRightsController(mode, workId)
  for (const file of files) {
    vi.mocked(pickFile).mockResolvedValueOnce(file)
    await controller.addProof()
  }
  return controller
}

const errorOf = ({ error }: WorkRightsController) => error.value && VarnelInlineError.value(error.value)

it('claims a work with a proof and a declaration', async () => {
  const controller = await request('claim', contract)
  // A proof alone is not enough: the claim can't be sent until the declaration is made as well.
  expect([controller.proofs.value.map(({ name }) => name), controller.canSubmit.value]).toEqual([
    ['Vertrag.PDF'],
    false,
  ])
  controller.isDeclared.value = true
  expect(await controller.submit()).toBe(true)
  expect((await find(readerWorkApi).workDetail(workId).ask()).attribution?.hasPendingClaim).toBe(true)
})

const wrongSize = 'This file is empty or over 50 MB. Choose another.'
/**
 * Claims to be one byte over the limit, 52,428,801 bytes, without taking up that memory.
 */
const tooLarge = Object.defineProperty(new File([], 'scan.pdf'), 'size', { value: 50 * 1024 * 1024 + 1 })

it.each([
  ['of another kind', new File(['x'], 'proof.docx'), 'Choose a JPG, PNG or PDF file'],
  ['that is empty', new File([], 'empty.pdf'), wrongSize],
  ['that is too large', tooLarge, wrongSize],
])('refuses a file %s before it is read', async (_what, file, error) => {
  // Stays without calls if the file is refused by its name or size alone.
  const read = vi.spyOn(file, 'arrayBuffer')
  const controller = await request('takedown', file)
  expect([errorOf(controller), controller.proofs.value, read.mock.calls]).toEqual([error, [], []])
})

it('asks for a takedown only with an address to answer to', async () => {
  const controller = await request('takedown')
  controller.email.value = 'nobody@nowhere'
  // The address has no dot after the @, so it is refused on submitting, and the error shows why.
  expect([await controller.submit(), errorOf(controller)]).toEqual([false, 'Check the email address'])
  controller.email.value = ' me@home.example '
  controller.identity.value = 'publisher_or_agent'
  controller.requestedAction.value = 'correct_attribution'
  // Changing the address has already cleared the error before the second attempt.
  expect([errorOf(controller), await controller.submit()]).toEqual([null, true])
  // The address arrives without the spaces around it, and a takedown passes without any proof.
  expect(server.log.at(-1)?.body).toEqual({
    identity: 'publisher_or_agent',
    contact_email: 'me@home.example',
    requested_action: 'correct_attribution',
  })
})
