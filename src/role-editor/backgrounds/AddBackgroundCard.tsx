/*
 * Draws the card for uploading images at the size that the panel's layout gives it, with a plus
 * icon above a caption of two lines. A landscape lies behind them while the role has no
 * backgrounds. The card only reports presses, and its parent decides how many images may still be
 * picked.
 */
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { PlusIcon } from '@/ui/icons';
import { Button } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import type { BackgroundPanelLayout } from './backgroundsLayout';

/**
 * The keys must match the values of `colorScheme`, which selects the set. `ground` fills the card
 * even without the drawing, `far` colours the hill at the back, and `near` colours the front hill
 * and the circle.
 */
const LANDSCAPE_DRAWING_COLORS = {
  light: { ground: '#F6F6F6', near: '#FFE3EB', far: '#FFF0F4' },
  dark: { ground: '#2C2C2C', near: '#41323A', far: '#362E32' },
};

interface AddBackgroundCardProps {
  /**
   * Its `scale` shrinks the icon and the caption's distance from the bottom, but not the text. At
   * 0.5, the icon has size 21 and the caption sits 28 points up.
   */
  layout: BackgroundPanelLayout;
  /** Whether the role has no backgrounds yet. If so, the card shows a drawing of a landscape. */
  hasNoBackgrounds: boolean;
  onPress: () => void;
}

/** The last card of the row, which adds images. */
export function AddBackgroundCard({
  layout: { card, scale },
  hasNoBackgrounds,
  onPress,
}: AddBackgroundCardProps) {
  const { t } = useTranslation();
  const { colorScheme } = useTheme();
  const { ground, near, far } = LANDSCAPE_DRAWING_COLORS[colorScheme];
  const action = t('点击上传');
  const object = t('角色背景图');
  return (
    <Button
      accessibilityLabel={`${action} ${object}`}
      style={[card, { backgroundColor: ground }]}
      onPress={onPress}
    >
      {hasNoBackgrounds ? (
        <View className="absolute inset-0">
          <Svg
            width={card.width}
            height={card.height}
            viewBox="0 0 241 522"
            preserveAspectRatio="xMidYMax slice"
            aria-hidden
          >
            <Circle cx={176} cy={118} r={34} fill={near} />
            <Path d="M0 380c40-44 84-50 124-16s78 22 117-22V522H0z" fill={far} />
            <Path d="M0 452c58-46 104-40 150-14s66 10 91-8V522H0z" fill={near} />
          </Svg>
        </View>
      ) : null}
      <PlusIcon size={42 * scale} />
      <View className="absolute inset-x-2" style={{ bottom: 56 * scale }}>
        <Text className="text-center text-[14px] font-medium leading-[21px] text-text">
          {action}
        </Text>
        <Text className="text-center text-[14px] leading-[21px] text-text/70">{object}</Text>
      </View>
    </Button>
  );
}
