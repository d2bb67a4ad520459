/*
 * Shows the role's background images as small pictures in one pressable row, or an outlined
 * placeholder if there are none. The row only displays the list that it gets and reports a press,
 * so the images themselves are changed elsewhere.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Path, Rect } from 'react-native-svg';
import { resolveImageUri } from '@/core/media';
import { Arrow } from '@/ui/icons';
import { Icon } from '@/ui/icons/Icon';
import { Button, Picture } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { FieldLabel } from './FieldLabel';

/** Shown if the role has no background. */
export function BgPlaceholder({ width = 23, height = 46 }: { width?: number; height?: number }) {
  const { colorScheme } = useTheme();
  const color = FIGMA_COLOR_TOKENS[colorScheme].lineTertiary;
  // The outline is inset by half its stroke, so that it is not cut off: 0.75 + 21.5 + 0.75 fills
  // the width of 23, and 0.75 + 44.5 + 0.75 the height of 46. The plus sign is centred at 11.5,
  // 23.
  return (
    <Icon width={width} height={height} view={[23, 46]}>
      <Rect x={0.75} y={0.75} width={21.5} height={44.5} rx={6} stroke={color} strokeWidth={1.5} />
      <Path d="M11.5 18.5v9M7 23h9" stroke={color} strokeWidth={1.5} strokeLinecap="round" />
    </Icon>
  );
}

interface BackgroundImagesRowProps {
  /**
   * A missing list counts as empty and shows the placeholder.
   */
  backgrounds?: string[];
  onPress: () => void;
}

/** Shows the role's backgrounds, and opens their editor when pressed. */
export const BackgroundImagesRow = memo(function BackgroundRow({
  backgrounds = [],
  onPress,
}: BackgroundImagesRowProps) {
  const { t } = useTranslation();
  // The button's label names the whole row, so the pictures have empty labels of their own.
  return (
    <Button
      accessibilityLabel={t('角色背景图')}
      className="min-h-[68px] flex-row justify-between gap-3 rounded-3xl bg-surface px-4 focus-visible:-outline-offset-2"
      onPress={onPress}
    >
      <FieldLabel text={t('角色背景图')} />
      <View className="flex-row items-center gap-1.5">
        {backgrounds.length === 0 ? <BgPlaceholder /> : null}
        {backgrounds.map((background, index) => (
          <Picture
            // The key is the index, because the list may contain the same image twice.
            key={index}
            source={resolveImageUri(background)}
            accessibilityLabel=""
            style={{ width: 20, height: 43, borderRadius: 6 }}
          />
        ))}
        <View className="ml-1.5">
          <Arrow />
        </View>
      </View>
    </Button>
  );
});
