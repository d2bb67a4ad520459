import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { cn, isIos } from '@/core/app';
import { ChatBarAddIcon, ChatBarSmileIcon, ChatBarTextIcon, ChatBarVoiceIcon } from '@/ui/icons';
import { Button, RedDot, RnBlurView } from '@/ui/kit';
import { keepFocus } from '@/ui/kit/keepFocus';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { QuotedMessagePreview } from '../../message/quote/QuotedMessagePreview';
import { ChatBlockedComposerBanner } from './ChatBlockedComposerBanner';
import { DraftField } from '../field/DraftField';
import { PanelBox } from '../panels/PanelBox';
import { VoiceInput, VoiceWarningBox } from '../voice';
import { BarButton } from './BarButton';
import { LEGACY_SWITCH_MARGIN } from './switchPlaces';
import { ModelPill } from './ModelPill';
import { PanelContent } from './PanelContent';
import { ParenthesesButton } from './ParenthesesButton';
import { TextLength } from './TextLength';
import { useCanSend } from './useCanSend';
import type { ChatBarModel } from './useChatBar';
import { useLongText } from './useLongText';

function Row({ bar }: { bar: ChatBarModel }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const color = rgbToHex(colors.actionIcon);
  const { switchMode, toggleStickers, panels } = bar;
  const { isLong, measure } = useLongText();
  const isHigh = isLong && !bar.isVoice;
  return (
    <View
      className={cn('flex-row items-end', bar.isBlocked && 'opacity-30')}
      pointerEvents={bar.isBlocked ? 'none' : 'auto'}
    >
      {switchMode ? (
        <BarButton
          label={bar.isVoice ? t('切换到文字输入') : t('语音输入')}
          icon={bar.isVoice ? ChatBarTextIcon : ChatBarVoiceIcon}
          color={color}
          className="-ml-1.5 w-10"
          onPress={switchMode}
        />
      ) : null}
      {bar.isVoice ? (
        <View className="mx-1 flex-1 flex-row">
          <VoiceInput setWarningInfo={bar.setVoiceHint} handleSendVoice={bar.sendVoice} />
        </View>
      ) : (
        <View className="mx-1 min-h-11 flex-1 flex-row items-end self-stretch rounded-[22px] bg-surface dark:bg-surface-muted">
          <View className="flex-1 flex-row self-center" onLayout={measure}>
            <DraftField {...bar.fieldProps} />
          </View>
          <ParenthesesButton onPress={bar.addParentheses} />
        </View>
      )}
      <View className={isHigh ? 'items-center' : 'flex-row'}>
        {toggleStickers ? (
          <BarButton
            label={t('表情')}
            icon={ChatBarSmileIcon}
            color={color}
            isOpen={panels.requested === 'sticker'}
            className="w-10"
            onPress={toggleStickers}
          />
        ) : null}
        <LastControl bar={bar} />
      </View>
    </View>
  );
}

/** Sends what was written; as long as there is nothing, it leads to what else can be sent. */
function LastControl({ bar }: { bar: ChatBarModel }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (useCanSend(bar)) {
    return (
      <Button
        finishesText
        text={t('发送')}
        className="ml-1 h-11 rounded-full bg-primary px-4"
        textClassName="text-[16px] text-white"
        onPress={bar.send}
        {...keepFocus}
      />
    );
  }
  if (!bar.toggleActions) return null;
  return (
    <View className="-mr-1.5">
      <BarButton
        label={t('更多功能')}
        icon={ChatBarAddIcon}
        color={rgbToHex(colors.actionIcon)}
        isOpen={bar.panels.requested === 'action'}
        className="w-10"
        onPress={bar.toggleActions}
      />
      {bar.hasActionDot ? <RedDot type="community" className="absolute right-1 top-1.5" /> : null}
    </View>
  );
}

/** A bar across the foot of the screen, below the list. */
export function LegacyLayout({ bar }: { bar: ChatBarModel }) {
  const { colors } = useTheme();
  const { panels, blockedStatusText } = bar;
  const ground = { backgroundColor: rgbToHex(colors.chatBackground) };
  return (
    <>
      {/* Where nothing is blurred, a picture behind the chat would hide the icons. */}
      {isIos ? null : <View style={[StyleSheet.absoluteFill, ground]} />}
      {blockedStatusText ? (
        <ChatBlockedComposerBanner text={blockedStatusText} bottomInset={0} />
      ) : null}
      <RnBlurView
        intensity={100}
        backgroundColor={rgbToRgba(colors.surface, 0.6)}
        className="pt-3"
        style={{ paddingBottom: bar.bottomSpace }}
      >
        <View className="px-3">
          <QuotedMessagePreview
            quotedMessage={bar.quotedMessage}
            appearance="legacy"
            onClearQuote={bar.onClearQuote}
          />
          <Row bar={bar} />
          <TextLength draft={bar.draft} />
        </View>
        {panels.mounted ? (
          <PanelBox panels={panels} bottomSpace={bar.bottomSpace}>
            {panels.mounted === 'action' ? (
              <View className="px-4 pt-2">
                <PanelContent bar={bar} />
              </View>
            ) : (
              <View className="pt-2.5">
                <View style={ground}>
                  <PanelContent bar={bar} />
                </View>
              </View>
            )}
          </PanelBox>
        ) : null}
      </RnBlurView>
      {/* Over the end of the list, which leaves room for it. */}
      <View
        pointerEvents="box-none"
        className="absolute inset-x-2 bottom-full"
        style={{ marginBottom: LEGACY_SWITCH_MARGIN }}
      >
        {bar.hasModelPill ? <ModelPill /> : null}
        {bar.isVoice ? <VoiceWarningBox warningInfo={bar.voiceHint} /> : null}
      </View>
    </>
  );
}
