import type { PrimitiveAtom } from 'jotai';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { cn } from '@/core/app';
import { useAssets } from '@/core/balance';
import { Button, RnBlurView, ThemedText } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { ChatBlockedComposerBanner } from '../screen/dock/ChatBlockedComposerBanner';
import { ComposerField } from './ComposerField';
import { keepFocus } from './keepFocus';
import { useBottomSpace } from './useBottomSpace';
import { MAX_TEXT_LENGTH, useComposerText } from './useComposerText';

export interface ChatBarProps {
  /** What the user is writing. */
  draft: PrimitiveAtom<string>;
  /** Sends a text and gives the message's id. Without one the words stay where they are. */
  handleSubmit: (content: string, balance?: number) => string | undefined;
  /** The user begins to write and wants to see the end of the chat. */
  onFocus: () => void;
  /** Stands above the text field. */
  blockedStatusText?: string;
}

/** The bar below a chat in which the user writes and sends. */
export const ChatLegacyBar = memo(function ChatLegacyBar({
  draft,
  handleSubmit,
  onFocus,
  blockedStatusText,
}: ChatBarProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const bottomSpace = useBottomSpace();
  const { assets, balance } = useAssets();
  const { field, text, change, selection, moveCursor, insertPair, send } = useComposerText(
    draft,
    (content) => handleSubmit(content, assets && balance),
  );

  const addParentheses = () => {
    sensorTrack.click('add_emote_click');
    insertPair('（', '）');
  };

  return (
    <View>
      {blockedStatusText ? (
        <ChatBlockedComposerBanner text={blockedStatusText} bottomInset={0} />
      ) : null}
      <RnBlurView
        intensity={100}
        backgroundColor={rgbToRgba(colors.surface, 0.6)}
        className="px-3 pt-3"
        style={{ paddingBottom: bottomSpace }}
      >
        <View className="flex-row items-end gap-2">
          <View className="min-h-11 flex-1 flex-row items-end rounded-[22px] bg-surface dark:bg-surface-muted">
            <ComposerField
              ref={field}
              value={text}
              onChangeText={change}
              selection={selection}
              onMoveCursor={moveCursor}
              onSubmit={send}
              onFocus={onFocus}
              placeholder={t('输入消息...')}
            />
            <Button
              accessibilityLabel={t('括号')}
              className="h-11 w-11 rounded-full"
              onPress={addParentheses}
              {...keepFocus}
            >
              <ThemedText className="text-text-muted">（）</ThemedText>
            </Button>
          </View>
          <Button
            text={t('发送')}
            className={cn('h-11 rounded-full bg-primary px-4', !text.trim() && 'opacity-50')}
            textClassName="text-[16px] text-white"
            onPress={send}
            {...keepFocus}
          />
        </View>
        {text.length > MAX_TEXT_LENGTH ? (
          <ThemedText type="sm" className="px-4 pt-1 text-danger" aria-live="polite">
            {`${text.length}/${MAX_TEXT_LENGTH}`}
          </ThemedText>
        ) : null}
      </RnBlurView>
    </View>
  );
});
