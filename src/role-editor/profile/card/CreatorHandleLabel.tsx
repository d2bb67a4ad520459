import { Pressable, Text, View } from 'react-native';
import type { ColorScheme } from '@/ui/theme';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { trimText } from './profileTexts';

interface CreatorHandleLabelProps {
  name: string;
  colorScheme: ColorScheme;
}

/**
 * The name of a role's creator. In the light scheme, the name is drawn twice, in grey and in
 * transparent pink, to mix the colours.
 */
export function CreatorHandleLabel({ name, colorScheme }: CreatorHandleLabelProps) {
  const text = `@: ${name}`;
  if (colorScheme === 'dark') {
    return (
      <Text numberOfLines={1} className="text-[12px] leading-4" style={{ color: '#FFFFFF99' }}>
        {text}
      </Text>
    );
  }
  return (
    <View className="max-w-full self-start">
      <Text
        numberOfLines={1}
        className="text-[12px] font-medium leading-4"
        style={{ color: '#00000099' }}
      >
        {text}
      </Text>
      <Text
        aria-hidden
        numberOfLines={1}
        className="absolute inset-0 text-[12px] font-medium leading-4"
        style={{ color: FIGMA_COLOR_TOKENS.brand.primary20 }}
      >
        {text}
      </Text>
    </View>
  );
}

interface CreatorNameButtonProps {
  name?: string;
  className?: string;
  onPress?: () => void;
}

/**
 * The creator's name below the role's name. Without `onPress`, touches pass through to the view
 * behind.
 */
export function CreatorNameButton({ name, className, onPress }: CreatorNameButtonProps) {
  const { colorScheme } = useTheme();
  const creator = trimText(name);
  if (!creator) return null;
  const label = <CreatorHandleLabel name={creator} colorScheme={colorScheme} />;
  return (
    <View className={className} pointerEvents={onPress ? 'box-none' : 'none'}>
      {onPress ? (
        <Pressable
          role="button"
          hitSlop={8}
          onPress={onPress}
          className="touch-target max-w-full self-start"
        >
          {label}
        </Pressable>
      ) : (
        label
      )}
    </View>
  );
}
