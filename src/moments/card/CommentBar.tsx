import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View, type TextInput } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, GrowingTextInput, ThemedActivityIndicator } from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { shouldIgnoreCommentBlur } from './shouldIgnoreCommentBlur';
import { MAX_COMMENT_LENGTH, type CommentDraft } from './useCommentDraft';

/** The delay before the text field gets the focus, so that the modal can open first. */
const FOCUS_DELAY_MS = 100;

interface CommentBarProps {
  placeholder: string;
  comment: CommentDraft;
  /**
   * Called when the text field loses focus, unless the focus moves to a button of the bar or to
   * another window.
   */
  onEditingEnd: () => void;
}

/**
 * The text field and the button that sends the comment. The text field gets the focus
 * automatically.
 */
export function CommentBar({ placeholder, comment, onEditingEnd }: CommentBarProps) {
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
      <View {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS} style={StyleSheet.absoluteFill} />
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
              if (!shouldIgnoreCommentBlur(event, bar.current)) onEditingEnd();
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
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
        >
          {isSending ? <ThemedActivityIndicator size="small" /> : null}
        </Button>
      </View>
    </View>
  );
}
