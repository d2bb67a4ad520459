import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { Path } from 'react-native-svg';
import { cn } from '@/core/app';
import { ChatBarAddIcon, ChatBarSmileIcon, ChatBarTextIcon, ChatBarVoiceIcon } from '@/ui/icons';
import { Icon } from '@/ui/icons/Icon';
import { AdaptiveGlass, RedDot, RnBlurView } from '@/ui/kit';
import { rgbToHex, rgbToRgba, useTheme } from '@/ui/theme';
import { QuotedMessagePreview } from '../../message/quote/QuotedMessagePreview';
import { ChatBlockedComposerBanner } from './ChatBlockedComposerBanner';
import { DraftField } from '../field/DraftField';
import { getFieldHeight } from '../field/fieldHeight';
import { PanelBox } from '../panels/PanelBox';
import { VoiceInput, VoiceWarningBox } from '../voice';
import { BarButton } from './BarButton';
import { ModelPill } from './ModelPill';
import { PanelContent } from './PanelContent';
import { ParenthesesButton } from './ParenthesesButton';
import { TextLength } from './TextLength';
import { useCanSend } from './useCanSend';
import type { ChatBarModel } from './useChatBar';

/** Behind the whole composer while the action menu is open. */
function ActionBackdrop({ bar }: { bar: ChatBarModel }) {
  const { colors } = useTheme();
  const { backdropOpacity } = bar.panels;
  const fade = useAnimatedStyle(() => ({ opacity: backdropOpacity.value }));
  return (
    <Animated.View pointerEvents="none" style={[StyleSheet.absoluteFill, fade]}>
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

const ICON_SIZE = 28;

function InputSurface({ bar }: { bar: ChatBarModel }) {
  const { t } = useTranslation();
  return (
    <AdaptiveGlass style={styles.surface}>
      <View className={bar.quotedMessage ? 'px-1.5 pt-1.5' : undefined}>
        <QuotedMessagePreview
          quotedMessage={bar.quotedMessage}
          appearance="glass"
          onClearQuote={bar.onClearQuote}
        />
      </View>
      {bar.isVoice ? (
        <View className="flex-row">
          <VoiceInput setWarningInfo={bar.setVoiceHint} handleSendVoice={bar.sendVoice} />
        </View>
      ) : (
        <View className="flex-row items-end">
          <View className="flex-1 flex-row" style={{ maxHeight: getFieldHeight(4) }}>
            <DraftField {...bar.fieldProps} />
          </View>
          <ParenthesesButton onPress={bar.addParentheses} />
          {bar.toggleStickers ? (
            <BarButton
              label={t('表情')}
              icon={ChatBarSmileIcon}
              size={ICON_SIZE}
              isOpen={bar.panels.requested === 'sticker'}
              className="w-10"
              onPress={bar.toggleStickers}
            />
          ) : null}
        </View>
      )}
    </AdaptiveGlass>
  );
}

const SendArrow = () => (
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

function LastControl({ bar }: { bar: ChatBarModel }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (useCanSend(bar)) {
    return (
      <GlassCircle tintColor={rgbToRgba(colors.primary, 0.9)}>
        <BarButton finishesText label={t('发送')} icon={SendArrow} onPress={bar.send} />
      </GlassCircle>
    );
  }
  if (!bar.toggleActions) return null;
  return (
    <View>
      <GlassCircle>
        <BarButton
          label={t('更多功能')}
          icon={ChatBarAddIcon}
          size={ICON_SIZE}
          isOpen={bar.panels.requested === 'action'}
          onPress={bar.toggleActions}
        />
      </GlassCircle>
      {bar.hasActionDot ? (
        <RedDot type="community" className="absolute right-[3px] top-0.5" />
      ) : null}
    </View>
  );
}

function Panel({ bar }: { bar: ChatBarModel }) {
  const { colors } = useTheme();
  return (
    <PanelBox panels={bar.panels} bottomSpace={bar.bottomSpace}>
      {bar.panels.mounted === 'action' ? (
        <View className="px-4 pt-2">
          <PanelContent bar={bar} />
        </View>
      ) : (
        <View className="pt-2">
          <RnBlurView
            intensity={45}
            backgroundColor={rgbToRgba(colors.surface, 0.42)}
            style={styles.stickers}
          >
            <PanelContent bar={bar} />
          </RnBlurView>
        </View>
      )}
    </PanelBox>
  );
}

/** Translucent circles around a rounded field, which float over the list. */
export function GlassLayout({ bar }: { bar: ChatBarModel }) {
  const { switchMode, panels, blockedStatusText } = bar;
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <>
      <View pointerEvents="box-none" className="pt-2" style={{ paddingBottom: bar.bottomSpace }}>
        {panels.mounted === 'action' ? <ActionBackdrop bar={bar} /> : null}
        {blockedStatusText ? (
          <View className="pb-1">
            <ChatBlockedComposerBanner variant="glass" text={blockedStatusText} />
          </View>
        ) : null}
        <View
          pointerEvents={bar.isBlocked ? 'none' : 'box-none'}
          className={cn('flex-row items-end gap-1.5 px-4', bar.isBlocked && 'opacity-30')}
        >
          {switchMode ? (
            <GlassCircle>
              <BarButton
                label={bar.isVoice ? t('切换到文字输入') : t('语音输入')}
                icon={bar.isVoice ? ChatBarTextIcon : ChatBarVoiceIcon}
                size={ICON_SIZE}
                color={rgbToHex(colors.actionIcon)}
                onPress={switchMode}
              />
            </GlassCircle>
          ) : null}
          <InputSurface bar={bar} />
          <LastControl bar={bar} />
        </View>
        <TextLength draft={bar.draft} />
        {panels.mounted ? <Panel bar={bar} /> : null}
      </View>
      {/* Over the end of the list, which leaves room for it. */}
      <View pointerEvents="box-none" className="absolute inset-x-4 bottom-full mb-1">
        {bar.hasModelPill ? <ModelPill /> : null}
        {bar.isVoice ? <VoiceWarningBox warningInfo={bar.voiceHint} /> : null}
      </View>
    </>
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
