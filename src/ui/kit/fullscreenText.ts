import { accountAtom, store } from '@/core/state';
import type { FullscreenEditId } from './fullscreenEdit';

/** A text on its way to the full-screen editor. */
interface FullscreenText {
  inputId: FullscreenEditId;
  text: string;
  onSave: (text: string) => void;
}

const handedAtom = accountAtom<FullscreenText | null>(null);

/** In the address the text would stay in the browser's history, and a long one does not fit. */
export const handToFullscreen = (text: FullscreenText): void => store.set(handedAtom, text);

/** The text that was handed over for a field. After a reload there is none. */
export function getFullscreenText(inputId?: string): FullscreenText | undefined {
  const handed = store.get(handedAtom);
  return handed && handed.inputId === inputId ? handed : undefined;
}
