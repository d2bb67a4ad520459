import { View } from 'react-native';
import { isIos } from '@/core/app';
import { CopilotStep } from '@/ui/copilot';
import { Navbar, ThemedText } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { ChatHeaderTitle } from './ChatHeaderTitle';
import { PresenceDot } from './PresenceDot';
import { SettingsButton } from './SettingsButton';

interface ChatLegacyHeaderProps {
  title: string;
  isTyping: boolean;
  /** The role's status text, which is shown below the name. */
  subtitle?: string;
  busy?: boolean;
  onPressBack?: () => void;
  /** Opens the chat's settings. */
  onPressRight?: () => void;
}

/**
 * The header without glass effects. On iOS, it is translucent and overlaps the top of the list. On
 * other devices, it is opaque, and the list begins below it.
 */
export function ChatLegacyHeader({
  title,
  isTyping,
  subtitle,
  busy = false,
  onPressBack,
  onPressRight,
}: ChatLegacyHeaderProps) {
  const { colors } = useTheme();
  const name = <ChatHeaderTitle title={title} isTyping={isTyping} layout="hug" />;
  return (
    <View className={isIos ? 'absolute inset-x-0 top-0 z-10' : undefined}>
      <Navbar
        className="px-3"
        backgroundColor={rgbToRgba(colors.surface, isIos ? 0.5 : 1)}
        onPressBack={onPressBack}
        right={
          onPressRight && (
            <CopilotStep type="editContact" borderRadius={40}>
              <SettingsButton onPress={onPressRight} />
            </CopilotStep>
          )
        }
        title={
          subtitle ? (
            <View className="max-w-full items-center">
              {name}
              <View className="max-w-full flex-row items-center gap-1">
                <PresenceDot size={8} busy={busy} />
                <ThemedText type="sm" numberOfLines={1} className="shrink text-text/60">
                  {subtitle}
                </ThemedText>
              </View>
            </View>
          ) : (
            <View className="max-w-full flex-row items-center gap-2">
              {name}
              <PresenceDot size={8} busy={busy} />
            </View>
          )
        }
      />
    </View>
  );
}
