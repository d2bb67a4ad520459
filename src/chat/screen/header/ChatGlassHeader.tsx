import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AdaptiveGlass, ProgressiveBlurBackdrop, ThemedText } from '@/ui/kit';
import { BackIcon } from '@/ui/kit/glyphs/BackIcon';
import { rgbToHex, useTheme } from '@/ui/theme';
import { ChatHeaderTitle } from './ChatHeaderTitle';
import { GlassHeaderButton, glassButtonStyles } from './GlassHeaderButton';
import { CHAT_HEADER_HEIGHT } from './headerHeight';
import { PresenceDot } from './PresenceDot';

interface TitleProps {
  title: string;
  isTyping?: boolean;
  /** The role's status text, which is shown below the name. */
  subtitle?: string;
  busy?: boolean;
  showPresence?: boolean;
}

interface ChatGlassHeaderProps extends TitleProps {
  showBack?: boolean;
  onPressBack?: () => void;
  backAccessibilityLabel?: string;
  right?: ReactNode;
  onPressRight?: () => void;
  rightAccessibilityLabel?: string;
}

function TitlePill({ title, isTyping, subtitle, busy = false, showPresence }: TitleProps) {
  const dot = showPresence ? <PresenceDot size={6} busy={busy} /> : null;
  return (
    <AdaptiveGlass
      accessible
      role="heading"
      accessibilityRole="header"
      accessibilityLabel={subtitle ? `${title}, ${subtitle}` : title}
      style={[styles.pill, subtitle ? styles.twoLines : styles.oneLine]}
    >
      <View className="max-w-full flex-row items-center gap-1.5">
        <ChatHeaderTitle title={title} isTyping={isTyping} layout={subtitle ? 'hug' : 'fill'} />
        {subtitle ? null : dot}
      </View>
      {subtitle ? (
        <View className="max-w-full flex-row items-center gap-[5px]">
          {dot}
          <ThemedText
            type="sm"
            numberOfLines={1}
            maxFontSizeMultiplier={2}
            className="shrink text-text/60"
          >
            {subtitle}
          </ThemedText>
        </View>
      ) : null}
    </AdaptiveGlass>
  );
}

/**
 * The header of a chat, made of panels that look like glass. The messages scroll behind the header.
 */
export function ChatGlassHeader({
  showBack = true,
  onPressBack,
  backAccessibilityLabel,
  right,
  onPressRight,
  rightAccessibilityLabel,
  ...title
}: ChatGlassHeaderProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { top } = useSafeAreaInsets();

  const renderRightButton = () => {
    if (!right) return null;
    if (!onPressRight) {
      return (
        <View
          aria-hidden
          accessibilityElementsHidden
          importantForAccessibility="no-hide-descendants"
          pointerEvents="none"
        >
          <AdaptiveGlass style={glassButtonStyles.shape}>{right}</AdaptiveGlass>
        </View>
      );
    }
    return (
      <GlassHeaderButton
        accessibilityLabel={rightAccessibilityLabel ?? t('聊天设置')}
        onPress={onPressRight}
      >
        {right}
      </GlassHeaderButton>
    );
  };

  return (
    <View pointerEvents="box-none" className="absolute inset-x-0 top-0 z-10">
      <ProgressiveBlurBackdrop height={top + CHAT_HEADER_HEIGHT} />
      <View
        pointerEvents="box-none"
        className="flex-row items-center px-3"
        style={{ marginTop: top, height: CHAT_HEADER_HEIGHT }}
      >
        <View pointerEvents="box-none" className="w-11">
          {showBack && onPressBack ? (
            <GlassHeaderButton
              accessibilityLabel={backAccessibilityLabel ?? t('返回')}
              onPress={onPressBack}
            >
              <BackIcon size={26} color={rgbToHex(colors.text)} />
            </GlassHeaderButton>
          ) : null}
        </View>
        <View pointerEvents="box-none" className="min-w-0 flex-1 items-center px-2">
          <TitlePill {...title} />
        </View>
        <View pointerEvents="box-none" className="w-11">
          {renderRightButton()}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    minWidth: 88,
    maxWidth: 228,
    paddingHorizontal: 14,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  oneLine: { height: 42 },
  twoLines: { minHeight: 42, paddingVertical: 4 },
});
