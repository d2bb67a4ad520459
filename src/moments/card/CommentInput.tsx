import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useProfile } from '@/core/profile';
import { getContacts } from '@/core/state';
import type { MomentItem } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { OverlayModal, Toaster, useKeyboardPadding } from '@/ui/kit';
import { CommentBar } from './CommentBar';
import { useCommentDraft } from './useCommentDraft';

interface CommentInputProps {
  moment: MomentItem;
  /** The id of the comment that the user is replying to. */
  replyTo?: string;
  /** Called once, to close the modal. The caller must then unmount this component. */
  onClose: () => void;
}

function useCommentPlaceholder(moment: MomentItem, replyTo?: string): string {
  const { t } = useTranslation();
  const { profile } = useProfile();
  if (!replyTo) return t('写评论...');
  const writerId = moment.comments?.find(({ id }) => id === replyTo)?.userId;
  const writer =
    writerId === profile.id ? profile : getContacts().find(({ id }) => id === writerId);
  return t('回复 {{name}}...', { name: writer?.name ?? '' });
}

/**
 * Returns two functions that close the modal, but call `onClose` only once. This matters because
 * `close` also closes the keyboard: the text field then loses the focus, which calls
 * `closeAfterEditing`.
 */
function useCloseOnce(onClose: () => void) {
  const hasClosed = useRef(false);
  const closeAfterEditing = () => {
    if (hasClosed.current) return;
    hasClosed.current = true;
    onClose();
  };
  const close = () => {
    Keyboard.dismiss();
    closeAfterEditing();
  };
  return { close, closeAfterEditing };
}

/** Shows a text field for a comment in a modal. When the modal closes, the typed text is lost. */
export function CommentInput({ moment, replyTo, onClose }: CommentInputProps) {
  const { t } = useTranslation();
  const keyboardSpace = useKeyboardPadding(useSafeAreaInsets().bottom);
  const placeholder = useCommentPlaceholder(moment, replyTo);
  const { close, closeAfterEditing } = useCloseOnce(onClose);
  // Keep the text here, outside of the modal's content. If iOS opens the modal only on the second
  // attempt, the content mounts again and loses its state.
  const comment = useCommentDraft({ moment, replyTo, onClose: close });

  return (
    <OverlayModal animationType="none" aria-label={placeholder} onRequestClose={close}>
      <Animated.View className="flex-1" style={keyboardSpace}>
        <Pressable
          accessibilityLabel={t('关闭')}
          accessibilityRole="button"
          tabIndex={-1}
          className="flex-1"
          onPress={close}
        />
        <CommentBar placeholder={placeholder} comment={comment} onEditingEnd={closeAfterEditing} />
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
