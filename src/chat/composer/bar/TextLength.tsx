import type { PrimitiveAtom } from 'jotai';
import { DANGER_TEXT, ThemedText } from '@/ui/kit';
import { MAX_TEXT_LENGTH } from '../field/useSendText';
import { useTextFact } from '../field/useTextFact';

const getExcessiveLength = ({ length }: string) => (length > MAX_TEXT_LENGTH ? length : null);

/** Shown once the text is too long to be sent. */
export function TextLength({ draft }: { draft: PrimitiveAtom<string> }) {
  const length = useTextFact(draft, getExcessiveLength);
  return length === null ? null : (
    <ThemedText type="sm" className={`px-4 pt-1 ${DANGER_TEXT}`} aria-live="polite">
      {`${length}/${MAX_TEXT_LENGTH}`}
    </ThemedText>
  );
}
