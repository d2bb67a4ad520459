import { StyleSheet, View } from 'react-native';
import { Blur, Button, supportsAndroidLiveBlur, ThemedText } from '@/ui/kit';
import { rgbToHex, useTheme } from '@/ui/theme';
import { ModelSwitchIcon } from './ModelSwitchIcon';

interface ModelSwitchProps {
  /** The name of the selected model. */
  label: string;
  onPress: () => void;
}

/** A button above the composer with the name of the selected AI model. */
export function ModelSwitch({ label, onPress }: ModelSwitchProps) {
  const { colors, colorScheme } = useTheme();
  // If the device cannot blur the messages behind the button, use an opaque background to hide
  // them.
  const backgroundColor = supportsAndroidLiveBlur ? 'transparent' : rgbToHex(colors.chatBackground);
  return (
    <Button
      accessibilityLabel={label}
      hitSlop={7}
      className="touch-target min-h-[30px] max-w-[200px] gap-[5px] self-start overflow-visible rounded-full border border-white/90 pl-2.5 pr-3 dark:border-white/10"
      style={{ backgroundColor: backgroundColor }}
      onPress={onPress}
    >
      {supportsAndroidLiveBlur ? (
        <Blur tint={colorScheme} intensity={30} style={styles.blur} />
      ) : null}
      <View className="absolute inset-0 -z-10 rounded-full bg-white/60 dark:bg-[#373737]/60" />
      <ModelSwitchIcon />
      <ThemedText type="sm" numberOfLines={1} className="shrink text-text/80">
        {label}
      </ThemedText>
    </Button>
  );
}

const styles = StyleSheet.create({
  blur: { ...StyleSheet.absoluteFill, borderRadius: 15, overflow: 'hidden' },
});
