import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, StyleSheet, View, type TextInput } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useProfile } from '@/core/profile';
import { getContacts } from '@/core/state';
import type { MomentItem } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import {
  Button,
  GrowingTextInput,
  OverlayModal,
  ThemedActivityIndicator,
  Toaster,
  useKeyboardSpace,
} from '@/ui/kit';
import { FOCUS_KEEPING_PROPS } from '@/ui/kit/FOCUS_KEEPING_PROPS';
import { isStillEditing } from './isStillEditing';
import { MAX_COMMENT_LENGTH, useCommentText } from './useCommentText';

/** The delay before the text field gets the focus, so that the modal can open first. */
const FOCUS_DELAY_MS = 100;

interface CommentInputProps {
  moment: MomentItem;
  /** The id of the comment that the user is replying to. */
  replyTo?: string;
  /**
   * May be called twice in a row: closing the modal also closes the keyboard, so the text field
   * loses the focus and calls this again.
   */
  onClose?: () => void;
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

interface CommentBarProps {
  placeholder: string;
  comment: ReturnType<typeof useCommentText>;
  /** Called when the text field loses the focus, unless a button of the bar gets the focus. */
  onBlur?: () => void;
}

/**
 * The text field and the button that sends the comment. The text field gets the focus
 * automatically.
 */
function CommentBar({ placeholder, comment, onBlur }: CommentBarProps) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const bar = useRef<View>(null);
  const field = useRef<TextInput>(null);
  const { text, canSend, isSending, setText, send } = comment;

  useEffect(() => {
    const timer = setTimeout(() => field.current?.focus(), FOCUS_DELAY_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <View
      ref={bar}
      className="border-t border-border bg-surface px-4 pt-2"
      style={{ paddingBottom: bottom + 8 }}
    >
      {/* A press between the controls must not take the focus, because that closes the modal. */}
      <View {...FOCUS_KEEPING_PROPS} style={StyleSheet.absoluteFill} />
      <View pointerEvents="box-none" className="flex-row items-end gap-2">
        <View className="max-h-32 min-h-11 flex-1 overflow-hidden rounded-[22px] bg-surface-muted">
          <GrowingTextInput
            ref={field}
            fitsPlaceholder
            value={text}
            maxLength={MAX_COMMENT_LENGTH}
            placeholder={placeholder}
            className="px-4 py-2.5 text-[16px] leading-[22px]"
            onChangeText={setText}
            onBlur={(event) => {
              if (!isStillEditing(event, bar.current)) onBlur?.();
            }}
          />
        </View>
        <Button
          text={isSending ? undefined : t('发送')}
          accessibilityLabel={t('发送')}
          variant="secondary"
          disabled={!canSend}
          className="min-h-11 min-w-20 self-end rounded-full px-5"
          textClassName="text-[15px] leading-5"
          onPress={() => void send()}
          {...FOCUS_KEEPING_PROPS}
        >
          <ThemedActivityIndicator size="small" />
        </Button>
      </View>
    </View>
  );
}

/**
 * The text field for a comment, in a modal over the screen. The text is deleted when the modal
 * closes.
 */
export function CommentInput({ moment, replyTo, onClose }: CommentInputProps) {
  const { t } = useTranslation();
  const keyboardSpace = useKeyboardSpace(useSafeAreaInsets().bottom);
  const placeholder = useCommentPlaceholder(moment, replyTo);
  const close = () => {
    Keyboard.dismiss();
    onClose?.();
  };
  // iOS may have to show the modal a second time, so keep the text outside of the modal's content.
  const comment = useCommentText({ moment, replyTo, onClose: close });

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
        <CommentBar placeholder={placeholder} comment={comment} onBlur={onClose} />
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
