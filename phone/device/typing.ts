import { pause } from './node';
import { isInput, type View } from './View';
import type { ViewTree } from './ViewTree';

/** What the keyboard has not finished yet. */
export interface Word {
  /** An input method makes a word of the last letters. */
  isMaking?: boolean;
  /** What the text becomes once an iPhone has corrected its last word. */
  correction?: string;
  /** What an iPhone believes will come next. It stands in the field, in grey behind the cursor. */
  guess?: string;
}

interface Field {
  text: string;
  /** How often the user has changed it; the app names the change that it answers. */
  edits: number;
}

/** What the app's own native code says and does. There is one keyboard, as there is one phone. */
export const nativeTyping = {
  isMakingWord: (): boolean => false,
  finishWord: (): void => undefined,
  finishText: (text: string): string => text,
  takeOut: (_words: string): void => undefined,
  putBack: (_words: string): void => undefined,
  refuseGuesses: (): void => {
    hasGuesses = false;
  },
};

/** An iPhone's own setting, as it comes. */
let hasGuesses = true;

/** How fields take letters, from the user and from the app. */
export function createTyping(
  tree: ViewTree,
  platform: 'android' | 'ios',
  focused: () => View | undefined,
  onProblem: (problem: string) => void,
) {
  const fields = new Map<number, Field>();
  let unfinished: (Word & { field: View }) | undefined;
  /** What the user has done and a busy app has not heard of. */
  let untold: (() => void)[] | undefined;

  const fieldOf = ({ tag, props }: View): Field =>
    fields.get(tag) ?? { text: String(props.text ?? ''), edits: 0 };

  function change(view: View, text: string): void {
    const field = { text, edits: fieldOf(view).edits + 1 };
    fields.set(view.tag, field);
    view.props.text = text;
    const tell = () => tree.send(view, 'topChange', { text, eventCount: field.edits });
    if (untold) untold.push(tell);
    else tell();
  }

  /** A field's own limit counts before its text changes, and no letter beyond it gets in. */
  function write(view: View, wanted: string, word?: Word): void {
    const guess = (platform === 'ios' && hasGuesses && word?.guess) || '';
    // React Native tells the app of the whole field, guess and all.
    const text = wanted.slice(0, view.props.maxLength) + guess;
    unfinished = word && { ...word, field: view };
    if (text !== fieldOf(view).text) change(view, text);
  }

  function finishWord(): void {
    if (!unfinished) return;
    const { field, correction } = unfinished;
    unfinished = undefined;
    const view = tree.current(field);
    change(view, correction ?? fieldOf(view).text);
  }

  /** An iPhone's input method finishes its word first. */
  function changeOnceWritten(make: (text: string) => string, field = focused()): void {
    if (!field) return;
    const { text } = fieldOf(field);
    if (make(text) === text) return;
    if (platform === 'ios' && unfinished?.isMaking) {
      void pause(100).then(() => changeOnceWritten(make, field));
    } else {
      change(tree.current(field), make(text));
    }
  }

  // Whatever else is touched ends the word, but only after the touch.
  tree.listeners.add((view, type) => {
    // Letters stay as they are in a field that is left.
    if (type === 'topBlur' && unfinished?.isMaking) unfinished = undefined;
    if (platform !== 'ios' || type !== 'topTouchEnd' || isInput(view)) return;
    if (unfinished?.correction) void pause(5).then(finishWord);
  });

  Object.assign(nativeTyping, {
    isMakingWord: () => !!unfinished?.isMaking,
    finishWord,
    finishText(text: string): string {
      const field = focused();
      if (!field || fieldOf(field).text !== text) return text;
      finishWord();
      return fieldOf(field).text;
    },
    takeOut: (words: string) =>
      changeOnceWritten((text) => (text.startsWith(words) ? text.slice(words.length) : text)),
    putBack: (words: string) =>
      changeOnceWritten((text) =>
        text.startsWith(words) ? text : [words, text].filter(Boolean).join('\n'),
      ),
  });

  return {
    write,
    /**
     * Presses the keyboard's own key for sending, and writes on. A busy app hears of the new letters
     * only after the rest.
     */
    async sendAndWriteOn(
      view: View,
      letters: string,
      rest?: () => Promise<unknown>,
    ): Promise<void> {
      const { text } = fieldOf(view);
      untold = [];
      change(view, text + letters);
      tree.send(view, 'topSubmitEditing', { text });
      await rest?.();
      const late = untold;
      untold = undefined;
      late.forEach((tell) => tell());
    },
    read: (view: View): string => fieldOf(view).text,
    /** The app changes a text. What it says of an older one comes too late. */
    answer(view: View, edits: number, text: string): void {
      const field = fieldOf(view);
      if (edits !== field.edits || text === field.text) return;
      if (unfinished?.isMaking && unfinished.field.tag === view.tag) {
        onProblem(`The app breaks off an input method in the middle of "${field.text}"`);
      }
      fields.set(view.tag, { ...field, text });
      view.props.text = text;
    },
    /** Another look of the letters ends an input method, too. */
    update(): void {
      if (!unfinished?.isMaking) return;
      const { field } = unfinished;
      if (tree.current(field).props.textAlign === field.props.textAlign) return;
      onProblem('A field gets another alignment in the middle of a word');
      unfinished = undefined;
    },
  };
}
