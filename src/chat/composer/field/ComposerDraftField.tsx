import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAtomValue } from '@/core/state';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { ComposerState } from '../bar/useComposer';
import type { ChatBarProps } from '../types';
import { ComposerField } from './ComposerField';

/** Memoized, so that the field does not re-render whenever the composer does. */
const MemoizedField = memo(ComposerField);

function getPlaceholderKey({ chatBlocked, blockedByUser }: ChatBarProps): string {
  if (chatBlocked) return '当前角色暂不可聊天';
  return blockedByUser ? '如需继续对话，可将对方移出黑名单' : '输入消息...';
}

/** The text field with the draft. Only this component re-renders for each keystroke. */
export function ComposerDraftField({ bar }: { bar: ComposerState }) {
  const { t } = useTranslation();
  const { chat, isBlocked, field, draftAtom, composerText, inputMode, panels } = bar;
  const draft = useAtomValue(draftAtom);
  const callbacks = useStableCallbacks({
    onChangeText: composerText.change,
    onMoveCursor: composerText.moveCursor,
    onSubmit: bar.sending.sendDraft,
    onFocus() {
      if (isBlocked) return;
      panels.closeBehindKeyboard();
      chat.onFocus();
    },
    onBlur: panels.handleFieldBlur,
  });
  return (
    <MemoizedField
      ref={field}
      value={draft}
      selection={composerText.selection}
      autoFocus={inputMode.shouldAutoFocus}
      placeholder={t(getPlaceholderKey(chat))}
      {...callbacks}
    />
  );
}
