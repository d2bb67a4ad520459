import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, type SharedValue } from 'react-native-reanimated';
import { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { Icon } from '@/ui/icons/Icon';
import { AdaptiveGlass, RedDot, RnBlurView } from '@/ui/kit';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { QuotedMessagePreview } from '../../message/quote/QuotedMessagePreview';
import { ComposerDraftField } from '../field/ComposerDraftField';
import { getTextFieldHeight } from '../field/fieldHeight';
import { PanelBox } from '../panels/PanelBox';
import { VoiceInput } from '../voice';
import { ComposerButton } from './ComposerButton';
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
import { useCanSend } from './useCanSend';
import type { ComposerState } from './useComposer';
import { useComposerBottomPadding } from './useComposerBottomPadding';

const ICON_SIZE = 28;
const MAX_VISIBLE_LINES = 4;

interface ComposerLayoutProps {
  bar: ComposerState;
}

/** The composer as separate glass controls that float over the list of messages. */
export function GlassComposerLayout({ bar }: ComposerLayoutProps) {
  const { colors } = useTheme();
  const paddingBottom = useComposerBottomPadding();
  const { blockedStatusText, handleSendRecognition } = bar.props;
  return (
    <>
      <View pointerEvents="box-none" className="pt-2" style={{ paddingBottom }}>
        {bar.panels.visiblePanel === 'action' ? (
          <ActionMenuBackdrop opacity={bar.panels.backdropOpacity} />
        ) : null}
        {blockedStatusText ? (
          <View className="pb-1">
            <ChatBlockedComposerBanner variant="glass" text={blockedStatusText} />
          </View>
        ) : null}
        <View
          pointerEvents={bar.isBlocked ? 'none' : 'box-none'}
          className={cn('flex-row items-end gap-1.5 px-4', bar.isBlocked && 'opacity-30')}
        >
          {handleSendRecognition ? (
            <GlassCircle>
              <InputModeButton bar={bar} size={ICON_SIZE} color={rgbToHex(colors.actionIcon)} />
            </GlassCircle>
          ) : null}
          <TextOrVoiceInput bar={bar} />
          <SendOrActionMenuButton bar={bar} />
        </View>
        <MessageTooLongHint draftAtom={bar.draftAtom} />
        <StickerOrActionPanel bar={bar} />
      </View>
      {/*
       * The model pill or the recording hint is above the composer, in front of the message list. The
       * list has extra padding at its end, so that the pill covers no message.
       */}
      <View pointerEvents="box-none" className="absolute inset-x-4 bottom-full mb-1">
        <AiModelButtonOrRecordingHint bar={bar} />
      </View>
    </>
  );
}

/** Blurs the chat behind the whole composer while the action menu is visible. */
function ActionMenuBackdrop({ opacity }: { opacity: SharedValue<number> }) {
  const { colors } = useTheme();
  const animatedStyle = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, animatedStyle]}>
      <RnBlurView
        intensity={40}
        backgroundColor={rgbToRgba(colors.surface, 0.6)}
        style={StyleSheet.absoluteFill}
      />
    </Animated.View>
  );
}

function GlassCircle({ tintColor, children }: { tintColor?: string; children: ReactNode }) {
  return (
    <AdaptiveGlass
      isInteractive
      tintColor={tintColor}
      fallbackColor={tintColor}
      style={styles.circle}
    >
      {children}
    </AdaptiveGlass>
  );
}

/**
 * Shows the text field or the button for voice messages. If the message quotes another message, the
 * quote is shown above.
 */
function TextOrVoiceInput({ bar }: ComposerLayoutProps) {
  const { quotedMessage, onClearQuote, handleSendSticker } = bar.props;
  return (
    <AdaptiveGlass style={styles.surface}>
      <View className={quotedMessage ? 'px-1.5 pt-1.5' : undefined}>
        <QuotedMessagePreview
          quotedMessage={quotedMessage ?? undefined}
          appearance="glass"
          onClearQuote={onClearQuote}
        />
      </View>
      {bar.inputMode.isVoice ? (
        <View className="flex-row">
          <VoiceInput
            setWarningInfo={bar.setRecordingHint}
            handleSendVoice={bar.sending.sendRecording}
          />
        </View>
      ) : (
        <View className="flex-row items-end">
          <View
            className="flex-1 flex-row"
            style={{ maxHeight: getTextFieldHeight(MAX_VISIBLE_LINES) }}
          >
            <ComposerDraftField {...bar.textField} />
          </View>
          <InsertParenthesesButton bar={bar} />
          {handleSendSticker ? (
            <StickersButton bar={bar} size={ICON_SIZE} className="w-10" />
          ) : null}
        </View>
      )}
    </AdaptiveGlass>
  );
}

const SendArrowIcon = () => (
  <Icon width={24} view={[24, 24]}>
    <Path
      d="M12 19V5.5M6 11l6-6 6 6"
      stroke="#ffffff"
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </Icon>
);

/** Sends the draft. While the draft is empty, opens the action menu instead. */
function SendOrActionMenuButton({ bar }: ComposerLayoutProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (useCanSend(bar)) {
    return (
      <GlassCircle tintColor={rgbToRgba(colors.primary, 0.9)}>
        <ComposerButton
          finishesWordItself
          label={t('发送')}
          icon={SendArrowIcon}
          onPress={bar.sending.sendDraft}
        />
      </GlassCircle>
    );
  }
  if (!bar.actionMenu) return null;
  return (
    <View>
      <GlassCircle>
        <ActionMenuButton bar={bar} size={ICON_SIZE} />
      </GlassCircle>
      {bar.actionMenu.hasRedDot ? (
        <RedDot type="community" className="absolute right-[3px] top-0.5" />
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
        <View className="pt-2">
          <RnBlurView
            intensity={45}
            backgroundColor={rgbToRgba(colors.surface, 0.42)}
            style={styles.stickers}
          >
            <ComposerPanelContent bar={bar} />
          </RnBlurView>
        </View>
      )}
    </PanelBox>
  );
}

const styles = StyleSheet.create({
  circle: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  surface: { flex: 1, minHeight: 44, borderRadius: 22 },
  stickers: { borderTopLeftRadius: 20, borderTopRightRadius: 20, overflow: 'hidden' },
});
