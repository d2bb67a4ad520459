import type { PrimitiveAtom } from 'jotai';
import { memo, useEffect, useEffectEvent, useRef } from 'react';
import { useAtomValue } from '@/core/state';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { ComposerField } from './ComposerField';
import type { ComposerFieldProps } from './composerFieldProps';

/** Memoized, so that the field does not re-render whenever the composer does. */
const MemoizedField = memo(ComposerField);

export interface ComposerDraftFieldProps extends Omit<ComposerFieldProps, 'value'> {
  /** Holds the text that the user is writing. */
  draftAtom: PrimitiveAtom<string>;
  /** Called when the user types an "@" at the end of the text. */
  onMentionTrigger?: () => void;
}

/** Shows the draft in the text field. Only this component re-renders for each keystroke. */
export function ComposerDraftField({
  draftAtom,
  onMentionTrigger,
  onChangeText,
  onMoveCursor,
  onSubmit,
  onFocus,
  onBlur,
  ...field
}: ComposerDraftFieldProps) {
  const text = useAtomValue(draftAtom);
  useMentionTrigger(text, onMentionTrigger);
  const stableHandlers = useStableCallbacks({
    onChangeText,
    onMoveCursor,
    onSubmit,
    onFocus,
    onBlur,
  });
  return <MemoizedField {...field} {...stableHandlers} value={text} />;
}

/**
 * Calls `onMentionTrigger` when the user has typed an "@" at the end of the text. Ignores
 * deletions, which can leave an older "@" at the end.
 */
function useMentionTrigger(text: string, onMentionTrigger?: () => void) {
  const previousText = useRef(text);
  const trigger = useEffectEvent(() => onMentionTrigger?.());
  useEffect(() => {
    const previous = previousText.current;
    previousText.current = text;
    const isDeletion = text.length < previous.length;
    if (text.endsWith('@') && !previous.endsWith('@') && !isDeletion) trigger();
  }, [text]);
}
