import { memo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { rgbToHex, rgbToRgba } from '../theme/colorFormats';
import { useTheme } from '../theme/useTheme';
import { Button } from './Button';
import { FittedText } from './FittedText';
import { ChevronBack } from './glyphs/ChevronBack';
import { useHeaderPosition } from './useHeaderPosition';
import { goBackOrToTabs } from './navigation/goBackOrToTabs';
import { RnBlurView } from './RnBlurView';

/** Minimum distance between the title and the screen's edges, in points. */
const MIN_TITLE_MARGIN = 48;

interface NavbarProps {
  title?: ReactNode;
  left?: ReactNode;
  right?: ReactNode;
  /**
   * Whether the header has only a small padding at the top. For screens that already begin below
   * the status bar.
   */
  hidePadding?: boolean;
  showBack?: boolean;
  onPressBack?: () => void;
  transparent?: boolean;
  transparentAtAndroid?: boolean;
  className?: string;
  titleAlign?: 'center' | 'left';
  backgroundColor?: string;
  titleColor?: string;
  backIconColor?: string;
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
      <ChevronBack size={24} color={color} />
    </Button>
  );
});

/** The header of screens that cover the tabs, with a back button and a title. */
export function Navbar({
  title = '',
  left,
  right,
  hidePadding = false,
  showBack = true,
  onPressBack,
  transparent = false,
  transparentAtAndroid,
  className,
  titleAlign = 'center',
  backgroundColor,
  titleColor,
  backIconColor,
}: NavbarProps) {
  const { colors } = useTheme();
  const { top } = useHeaderPosition();
  const isCentered = titleAlign === 'center';
  const isText = typeof title === 'string';
  const [titleMargin, setTitleMargin] = useState(MIN_TITLE_MARGIN);
  const updateTitleMargin = (width: number) =>
    setTitleMargin(Math.max(MIN_TITLE_MARGIN, width + 4));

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
          {left ??
            (showBack && (
              <BackButton
                onPress={onPressBack}
                color={backIconColor ?? rgbToRgba(colors.text, 0.86)}
              />
            ))}
        </View>
        <View
          pointerEvents="none"
          className={cn(
            'absolute inset-y-0 justify-center',
            isCentered ? 'items-center' : 'items-start',
          )}
          style={{ left: isCentered ? titleMargin : 0, right: titleMargin }}
        >
          {!isText ? (
            title
          ) : title ? (
            <FittedText
              role="heading"
              allowFontScaling
              // Limits the font size. iOS does not draw a title that is taller than the header.
              maxFontSizeMultiplier={1.9}
              minimumFontScale={0.75}
              className={cn(
                'text-[17px] font-semibold leading-[22px]',
                isCentered && 'text-center',
              )}
              style={{ color: titleColor ?? rgbToHex(colors.text) }}
            >
              {title}
            </FittedText>
          ) : null}
        </View>
        <View
          className="z-10 min-h-11 min-w-11 flex-row items-center justify-end"
          onLayout={
            isText ? ({ nativeEvent }) => updateTitleMargin(nativeEvent.layout.width) : undefined
          }
        >
          {right}
        </View>
      </View>
    </RnBlurView>
  );
}
