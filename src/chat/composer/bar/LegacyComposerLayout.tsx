import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { cn, isIos } from '@/core/app';
import { Button, RedDot, RnBlurView } from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { QuotedMessagePreview } from '../../message/quote/QuotedMessagePreview';
import { ComposerDraftField } from '../field/ComposerDraftField';
import { PanelBox } from '../panels/PanelBox';
import { VoiceInput } from '../voice';
import { ChatBlockedComposerBanner } from './ChatBlockedComposerBanner';
import {
  ActionMenuButton,
  AiModelButtonOrRecordingHint,
  InputModeButton,
  InsertParenthesesButton,
  MessageTooLongHint,
  StickersButton,
} from './controls';
import { ComposerPanelContent } from './ComposerPanelContent';
import { LEGACY_SWITCH_MARGIN } from './modelPillLayout';
import { useCanSend } from './useCanSend';
import type { ComposerState } from './useComposer';
import { useComposerBottomPadding } from './useComposerBottomPadding';
import { useLongTextDetection } from './useLongTextDetection';

interface ComposerLayoutProps {
  bar: ComposerState;
}

/** The composer as a bar below the list of messages. `GlassComposerLayout` is the alternative. */
export function LegacyComposerLayout({ bar }: ComposerLayoutProps) {
  const { colors } = useTheme();
  const paddingBottom = useComposerBottomPadding();
  const { blockedStatusText, quotedMessage, onClearQuote } = bar.props;
  return (
    <>
      {/*
       * Hide the chat's background image behind the composer, except on iPhones. On other devices,
       * icons would be hard to see on the blurred image.
       */}
      {isIos ? null : (
        <View
          style={[StyleSheet.absoluteFill, { backgroundColor: rgbToHex(colors.chatBackground) }]}
        />
      )}
      {blockedStatusText ? (
        <ChatBlockedComposerBanner text={blockedStatusText} bottomInset={0} />
      ) : null}
      <RnBlurView
        intensity={100}
        backgroundColor={rgbToRgba(colors.surface, 0.6)}
        className="pt-3"
        style={{ paddingBottom }}
      >
        <View className="px-3">
          <QuotedMessagePreview
            quotedMessage={quotedMessage ?? undefined}
            appearance="legacy"
            onClearQuote={onClearQuote}
          />
          <ControlRow bar={bar} />
          <MessageTooLongHint draftAtom={bar.draftAtom} />
        </View>
        <StickerOrActionPanel bar={bar} />
      </RnBlurView>
      {/*
       * The model pill or the recording hint is above the composer, in front of the message list. The
       * list has extra padding at its end, so that the pill covers no message.
       */}
      <View
        pointerEvents="box-none"
        className="absolute inset-x-2 bottom-full"
        style={{ marginBottom: LEGACY_SWITCH_MARGIN }}
      >
        <AiModelButtonOrRecordingHint bar={bar} />
      </View>
    </>
  );
}

/**
 * The row with the text field (or the button for voice messages) and the controls on both sides.
 */
function ControlRow({ bar }: ComposerLayoutProps) {
  const { colors } = useTheme();
  const iconColor = rgbToHex(colors.actionIcon);
  const { isLong, onFieldLayout } = useLongTextDetection();
  const { isVoice } = bar.inputMode;
  // Next to a long text, the controls on the right are stacked to leave more width to the text.
  const isStacked = isLong && !isVoice;
  return (
    <View
      className={cn('flex-row items-end', bar.isBlocked && 'opacity-30')}
      pointerEvents={bar.isBlocked ? 'none' : 'auto'}
    >
      {bar.props.handleSendRecognition ? (
        <InputModeButton bar={bar} color={iconColor} className="-ml-1.5 w-10" />
      ) : null}
      {isVoice ? (
        <View className="mx-1 flex-1 flex-row">
          <VoiceInput
            setWarningInfo={bar.setRecordingHint}
            handleSendVoice={bar.sending.sendRecording}
          />
        </View>
      ) : (
        <View className="mx-1 min-h-11 flex-1 flex-row items-end self-stretch rounded-[22px] bg-surface dark:bg-surface-muted">
          <View className="flex-1 flex-row self-center" onLayout={onFieldLayout}>
            <ComposerDraftField {...bar.textField} />
          </View>
          <InsertParenthesesButton bar={bar} />
        </View>
      )}
      <View className={isStacked ? 'items-center' : 'flex-row'}>
        {bar.props.handleSendSticker ? (
          <StickersButton bar={bar} color={iconColor} className="w-10" />
        ) : null}
        <SendOrActionsButton bar={bar} />
      </View>
    </View>
  );
}

/** Sends the draft. While the draft is empty, opens the action menu instead. */
function SendOrActionsButton({ bar }: ComposerLayoutProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (useCanSend(bar)) {
    return (
      <Button
        finishesWordItself
        text={t('发送')}
        className="ml-1 h-11 rounded-full bg-primary px-4"
        textClassName="text-[16px] text-white"
        onPress={bar.sending.sendDraft}
        {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
      />
    );
  }
  if (!bar.actionMenu) return null;
  return (
    <View className="-mr-1.5">
      <ActionMenuButton bar={bar} color={rgbToHex(colors.actionIcon)} className="w-10" />
      {bar.actionMenu.hasRedDot ? (
        <RedDot type="community" className="absolute right-1 top-1.5" />
      ) : null}
    </View>
  );
}

/** The sticker panel or the action menu, while one of them is visible. */
function StickerOrActionPanel({ bar }: ComposerLayoutProps) {
  const { colors } = useTheme();
  const { panels } = bar;
  if (!panels.visiblePanel) return null;
  return (
    <PanelBox panels={panels}>
      {panels.visiblePanel === 'action' ? (
        <View className="px-4 pt-2">
          <ComposerPanelContent bar={bar} />
        </View>
      ) : (
        <View className="pt-2.5">
          <View style={{ backgroundColor: rgbToHex(colors.chatBackground) }}>
            <ComposerPanelContent bar={bar} />
          </View>
        </View>
      )}
    </PanelBox>
  );
}
