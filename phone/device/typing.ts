import { pause } from './node';
import { isInputView, type SimulatedView } from './SimulatedView';
import type { ViewTree } from './ViewTree';

/** Text that the keyboard may still change, for example with an auto-correction. */
export interface UnfinishedKeyboardInput {
  /** Whether an input method is still composing the last letters. */
  isComposing?: boolean;
  /** The whole text after an iPhone has auto-corrected its last word. */
  correction?: string;
  /** An iPhone's inline prediction, shown in grey after the cursor. */
  prediction?: string;
}

interface TextFieldState {
  text: string;
  /**
   * How many times the user has changed the text. Changes by the app are ignored if they are based
   * on an older count.
   */
  editCount: number;
}

/**
 * Simulates the native module `OmbrinTyping`, which reads and changes the text that the user is
 * typing. `simulateTyping` replaces most of these placeholder functions.
 */
export const simulatedTextFieldModule = {
  isMakingWord: (): boolean => false,
  finishWord: (): void => undefined,
  finishText: (text: string): string => text,
  takeOut: (_words: string): void => undefined,
  putBack: (_words: string): void => undefined,
  refuseGuesses: (): void => {
    hasPredictions = false;
  },
};

/** Whether an iPhone's keyboard shows inline predictions, as it does by default. */
let hasPredictions = true;

/** Simulates the text fields of a phone, whose text the user and the app can change. */
export function simulateTyping(
  tree: ViewTree,
  platform: 'android' | 'ios',
  focused: () => SimulatedView | undefined,
  onProblem: (problem: string) => void,
) {
  const fields = new Map<number, TextFieldState>();
  let unfinishedInput: (UnfinishedKeyboardInput & { field: SimulatedView }) | undefined;
  /**
   * Text changes that the phone has not sent to the app yet, because the app is busy. Undefined if
   * the app is not busy.
   */
  let delayedEvents: (() => void)[] | undefined;

  const fieldOf = ({ tag, props }: SimulatedView): TextFieldState =>
    fields.get(tag) ?? { text: String(props.text ?? ''), editCount: 0 };

  function change(view: SimulatedView, text: string): void {
    const field = { text, editCount: fieldOf(view).editCount + 1 };
    fields.set(view.tag, field);
    view.props.text = text;
    const sendChange = () =>
      tree.sendEvent(view, 'topChange', { text, eventCount: field.editCount });
    if (delayedEvents) delayedEvents.push(sendChange);
    else sendChange();
  }

  /** Replaces the text of a field. Cuts off the letters beyond the field's `maxLength`. */
  function write(view: SimulatedView, newText: string, word?: UnfinishedKeyboardInput): void {
    const prediction = (platform === 'ios' && hasPredictions && word?.prediction) || '';
    // iPhones show a prediction of the next letters inside the field. React Native reports the
    // prediction as part of the text, so add it here.
    const text = newText.slice(0, view.props.maxLength) + prediction;
    unfinishedInput = word && { ...word, field: view };
    if (text !== fieldOf(view).text) change(view, text);
  }

  function finishWord(): void {
    if (!unfinishedInput) return;
    const { field, correction } = unfinishedInput;
    unfinishedInput = undefined;
    const view = tree.current(field);
    change(view, correction ?? fieldOf(view).text);
  }

  /**
   * Changes a field's text. If an iPhone's input method is composing a word, waits until the word
   * is finished.
   */
  function changeAfterComposing(make: (text: string) => string, field = focused()): void {
    if (!field) return;
    const { text } = fieldOf(field);
    if (make(text) === text) return;
    if (platform === 'ios' && unfinishedInput?.isComposing) {
      void pause(100).then(() => changeAfterComposing(make, field));
    } else {
      change(tree.current(field), make(text));
    }
  }

  // Simulate the iPhone's autocorrection: when the user touches something outside of the field, the
  // app first receives the touch, and then the corrected text.
  tree.listeners.add((view, type) => {
    // When the field loses the focus, the input method stops composing and leaves the typed letters
    // unchanged.
    if (type === 'topBlur' && unfinishedInput?.isComposing) unfinishedInput = undefined;
    if (platform !== 'ios' || type !== 'topTouchEnd' || isInputView(view)) return;
    if (unfinishedInput?.correction) void pause(5).then(finishWord);
  });

  Object.assign(simulatedTextFieldModule, {
    isMakingWord: () => !!unfinishedInput?.isComposing,
    finishWord,
    finishText(text: string): string {
      const field = focused();
      if (!field || fieldOf(field).text !== text) return text;
      finishWord();
      return fieldOf(field).text;
    },
    takeOut: (words: string) =>
      changeAfterComposing((text) => (text.startsWith(words) ? text.slice(words.length) : text)),
    putBack: (words: string) =>
      changeAfterComposing((text) =>
        text.startsWith(words) ? text : [words, text].filter(Boolean).join('\n'),
      ),
  });

  return {
    write,
    /**
     * Presses the keyboard's Send key and immediately types more letters. To simulate a busy phone,
     * the app receives these letters only after `untilDelivered` has resolved.
     */
    async sendAndKeepTyping(
      view: SimulatedView,
      nextLetters: string,
      untilDelivered?: () => Promise<unknown>,
    ): Promise<void> {
      const { text } = fieldOf(view);
      delayedEvents = [];
      change(view, text + nextLetters);
      tree.sendEvent(view, 'topSubmitEditing', { text });
      await untilDelivered?.();
      const lateEvents = delayedEvents;
      delayedEvents = undefined;
      lateEvents.forEach((sendChange) => sendChange());
    },
    read: (view: SimulatedView): string => fieldOf(view).text,
    /**
     * `edits` is the number of the user's edits that the app has received. If the user has typed
     * more since then, the app's text is stale and ignored.
     */
    setTextByApp(view: SimulatedView, edits: number, text: string): void {
      const field = fieldOf(view);
      if (edits !== field.editCount || text === field.text) return;
      if (unfinishedInput?.isComposing && unfinishedInput.field.tag === view.tag) {
        onProblem(`The app changes a text while an input method is composing it: "${field.text}"`);
      }
      fields.set(view.tag, { ...field, text });
      view.props.text = text;
    },
    /**
     * Reports a problem if the text alignment of a field changes while the user is composing a word
     * with an input method. Such a change would interrupt the input method.
     */
    update(): void {
      if (!unfinishedInput?.isComposing) return;
      const { field } = unfinishedInput;
      if (tree.current(field).props.textAlign === field.props.textAlign) return;
      onProblem('The text alignment of a field changes while an input method is composing a word');
      unfinishedInput = undefined;
    },
  };
}
