import { memo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View, type LayoutChangeEvent } from 'react-native';
import { cn } from '@/core/app';
import { rgbToHex, rgbToRgba } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Button } from './Button';
import { FittedText } from './FittedText';
import { BackIcon } from './glyphs/BackIcon';
import { useHeaderPosition } from './useHeaderPosition';
import { goBackOrToTabs } from './navigation/goBackOrToTabs';
import { RnBlurView } from './RnBlurView';

/** Minimum distance between the title and the screen's edges, in points. */
const MIN_TITLE_MARGIN = 48;

interface NavbarProps {
  /**
   * Text, or a custom element that leaves enough space for the buttons. The user cannot press
   * anything in the title.
   */
  title?: ReactNode;
  /** A title on the left begins at the edge of the header, so it needs `showBack={false}`. */
  titleAlign?: 'center' | 'left';
  titleColor?: string;

  /** Shown instead of the back button. */
  left?: ReactNode;
  right?: ReactNode;
  showBack?: boolean;
  onPressBack?: () => void;
  backIconColor?: string;

  /**
   * Whether the header has no background. If true, `transparentAtAndroid` and `backgroundColor`
   * have no effect.
   */
  transparent?: boolean;
  /** Whether to remove the header's background on all platforms except iOS. */
  transparentAtAndroid?: boolean;
  /** Defaults to the theme's surface colour. */
  backgroundColor?: string;

  /** Whether the screen begins below the status bar, so that the header needs less padding. */
  hidePadding?: boolean;
  className?: string;
}

interface BackButtonProps {
  onPress?: () => void;
  color: string;
}

const BackButton = memo(function BackButton({ onPress, color }: BackButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      accessibilityLabel={t('返回')}
      className="-ml-2 h-11 w-11 rounded-full"
      onPress={onPress ?? goBackOrToTabs}
    >
      <BackIcon size={24} color={color} />
    </Button>
  );
});

interface TitleTextProps {
  text: string;
  isCentered: boolean;
  color: string;
}

const TitleText = ({ text, isCentered, color }: TitleTextProps) => (
  <FittedText
    role="heading"
    allowFontScaling
    // Limits the font size. iOS does not draw a title that is taller than the header.
    maxFontSizeMultiplier={1.9}
    minimumFontScale={0.75}
    className={cn('text-[17px] font-semibold leading-[22px]', isCentered && 'text-center')}
    style={{ color }}
  >
    {text}
  </FittedText>
);

interface TitleAreaProps {
  isCentered: boolean;
  /**
   * Space for the buttons, in points: on both sides of a centred title, but only on the right of a
   * left-aligned title.
   */
  margin: number;
  children: ReactNode;
}

/**
 * Positions the title independently of the buttons, so that a centred title is in the middle of the
 * whole screen.
 */
function TitleArea({ isCentered, margin, children }: TitleAreaProps) {
  return (
    <View
      pointerEvents="none"
      className={cn(
        'absolute inset-y-0 justify-center',
        isCentered ? 'items-center' : 'items-start',
      )}
      style={{ left: isCentered ? margin : 0, right: margin }}
    >
      {children}
    </View>
  );
}

/**
 * Returns a margin that keeps the title clear of the buttons on the right. A custom title must
 * leave space for wide buttons itself.
 */
function useTitleMargin(isCustomTitle: boolean) {
  const [margin, setMargin] = useState(MIN_TITLE_MARGIN);
  const measureButtons = ({ nativeEvent }: LayoutChangeEvent) =>
    setMargin(Math.max(MIN_TITLE_MARGIN, nativeEvent.layout.width + 4));
  return { margin, onButtonsLayout: isCustomTitle ? undefined : measureButtons };
}

/** The header of screens that cover the tabs, with a back button and a title. */
export function Navbar({
  title,
  titleAlign = 'center',
  titleColor,
  left,
  right,
  showBack = true,
  onPressBack,
  backIconColor,
  transparent = false,
  transparentAtAndroid,
  backgroundColor,
  hidePadding = false,
  className,
}: NavbarProps) {
  const { colors } = useTheme();
  const { top } = useHeaderPosition();
  const isCustomTitle = !!title && typeof title !== 'string';
  const { margin, onButtonsLayout } = useTitleMargin(isCustomTitle);
  const isCentered = titleAlign === 'center';
  const backButton = showBack ? (
    <BackButton onPress={onPressBack} color={backIconColor ?? rgbToRgba(colors.text, 0.86)} />
  ) : null;

  return (
    <RnBlurView
      intensity={transparent ? 0 : 100}
      backgroundColor={transparent ? 'transparent' : backgroundColor}
      transparentAtAndroid={transparentAtAndroid}
      className={cn('w-full px-4 pb-2', className)}
      style={{ paddingTop: hidePadding ? 20 : top }}
    >
      <View className="min-h-11 flex-row items-center justify-between">
        <View className="z-10 min-h-11 min-w-11 flex-row items-center justify-start">
          {left ?? backButton}
        </View>
        {title ? (
          <TitleArea isCentered={isCentered} margin={margin}>
            {typeof title === 'string' ? (
              <TitleText
                text={title}
                isCentered={isCentered}
                color={titleColor ?? rgbToHex(colors.text)}
              />
            ) : (
              title
            )}
          </TitleArea>
        ) : null}
        <View
          className="z-10 min-h-11 min-w-11 flex-row items-center justify-end"
          onLayout={onButtonsLayout}
        >
          {right}
        </View>
      </View>
    </RnBlurView>
  );
}
