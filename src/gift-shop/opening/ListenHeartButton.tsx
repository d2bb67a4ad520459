import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { FeDropShadow, Filter, Rect } from 'react-native-svg';
import { Icon } from '@/ui/icons/Icon';
import { Button } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { getGiftThemeColor } from './giftThemes';
import { PopInView, PulsingView } from './PopInView';

const BUTTON_WIDTH = 212;
const BUTTON_HEIGHT = 66;
/** The space around the button for its glow. */
const GLOW_MARGIN = 20;
const BUTTON_OUTLINE_RECT_PROPS = {
  x: GLOW_MARGIN + 5.5,
  y: GLOW_MARGIN + 5.5,
  width: 201,
  height: 55,
  rx: 27.5,
  strokeLinejoin: 'round',
} as const;

function GlowingButtonOutline({ color }: { color: string }) {
  const width = BUTTON_WIDTH + 2 * GLOW_MARGIN;
  const height = BUTTON_HEIGHT + 2 * GLOW_MARGIN;
  return (
    <View
      pointerEvents="none"
      className="absolute"
      style={{ left: -GLOW_MARGIN, top: -GLOW_MARGIN }}
    >
      <Icon width={width} height={height} view={[width, height]}>
        <Filter id="listen-heart-glow" x="-50%" y="-50%" width="200%" height="200%">
          <FeDropShadow dx={0} dy={0} stdDeviation={4} floodColor={color} floodOpacity={0.6} />
        </Filter>
        <Rect
          {...BUTTON_OUTLINE_RECT_PROPS}
          stroke={color}
          strokeWidth={2.9}
          filter="url(#listen-heart-glow)"
        />
        <Rect {...BUTTON_OUTLINE_RECT_PROPS} stroke="#FFFFFF" strokeWidth={1} />
      </Icon>
    </View>
  );
}

interface ListenHeartButtonProps {
  type: string;
  onPress: () => void;
}

/** The button to hear what the role says about the gift. */
export function ListenHeartButton({ type, onPress }: ListenHeartButtonProps) {
  const { t } = useTranslation();
  const color = getGiftThemeColor(type);
  return (
    <PopInView>
      {/* Animate only the content of the button, so that its touch target does not move. */}
      <Button activeOpacity={0.8} className="overflow-visible rounded-full" onPress={onPress}>
        <PulsingView>
          <View
            className="items-center justify-center px-5"
            style={{ width: BUTTON_WIDTH, height: BUTTON_HEIGHT }}
          >
            <GlowingButtonOutline color={color} />
            <FittedText
              minimumFontScale={0.75}
              className="w-full text-center text-[16px] font-normal text-white"
              style={{
                textShadowColor: color,
                textShadowRadius: 8,
                textShadowOffset: NO_SHADOW_OFFSET,
              }}
            >
              {t('听听TA的心声')}
            </FittedText>
          </View>
        </PulsingView>
      </Button>
    </PopInView>
  );
}

const NO_SHADOW_OFFSET = { width: 0, height: 0 };
