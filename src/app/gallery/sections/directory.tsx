/*
 * Renders the directory summary twice, with a short and a long count text. Both copies read one
 * sort state, so toggling either turns both.
 */
import { useState } from 'preact/hooks'
import { DirectorySummary } from '../../../reader/view/directory/directory-summary'
import { VarnelToast } from '../../../ui/toast/varnel-toast'
import { useSample } from '../sample'
import { Row } from '../specimen'

export default function Directory() {
  const { sentence, short } = useSample()
  const [isAscending, setIsAscending] = useState(true)
  // The count text is also the key, so the two samples must differ.
  return [short, sentence].map((countText) => (
    <Row key={countText} name="summary">
      <div style={{ width: '100%' }}>
        <DirectorySummary
          countText={countText}
          isAscending={isAscending}
          onLocate={() => VarnelToast.show(short)}
          onToggleSort={() => setIsAscending(!isAscending)}
        />
      </div>
    </Row>
  ))
}
