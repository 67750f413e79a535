import { choice } from '../../choice'
import { format, plain } from '../../text-kinds'
import { texts } from '../../texts'

/** What kind of book a work is, as a reader sees it and as its author asks for it. */
export class VarnelClassificationText extends texts('pages.classification', {
  similar: plain,
  similarEmpty: plain,
  identifyTitle: plain,
  identifyHint: plain,
  identify: plain,
  refreshStatus: plain,
  saveFirst: plain,
  sourceChanged: plain,
  failed: plain,
  sampleSummary: format('samples', 'units', 'candidates'),
  jobStatus: choice(
    {
      not_assessed: 'notAssessed',
      queued: 'queued',
      dispatching: 'running',
      running: 'running',
      succeeded: 'succeeded',
      failed: 'jobFailed',
      stale: 'stale',
    },
    { otherwise: 'unknown' },
  ),
}) {}
