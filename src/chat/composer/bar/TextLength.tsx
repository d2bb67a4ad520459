import { DANGER_TEXT, ThemedText } from '@/ui/kit';
import { MAX_TEXT_LENGTH } from '../field/useSendText';

/** Shown once the text is too long to be sent. */
export const TextLength = ({ text }: { text: string }) =>
  text.length > MAX_TEXT_LENGTH ? (
    <ThemedText type="sm" className={`px-4 pt-1 ${DANGER_TEXT}`} aria-live="polite">
      {`${text.length}/${MAX_TEXT_LENGTH}`}
    </ThemedText>
  ) : null;
