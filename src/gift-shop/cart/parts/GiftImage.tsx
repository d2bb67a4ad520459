import { Image, type ImageContentFit } from 'expo-image';
import type { StyleProp, ImageStyle } from 'react-native';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { GIFT_IMAGE_RATIOS } from '@/ui/gifts';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

/** A built-in picture, or the address of one. */
export type GiftImageSource = string | number | null | undefined;

export function resolveGiftImageSource(source: GiftImageSource) {
  if (typeof source !== 'string') return source ?? undefined;
  const uri = source.trim();
  return uri ? { uri } : undefined;
}

interface GiftImageProps {
  source: GiftImageSource;
  className?: string;
  style?: StyleProp<ImageStyle>;
  contentFit?: ImageContentFit;
}

/** A gift's picture across the width that there is. Its name stands beside it. */
export function GiftImageBase({
  source,
  className,
  style,
  contentFit = 'contain',
  aspectRatio,
}: GiftImageProps & { aspectRatio: number }) {
  const resolved = resolveGiftImageSource(source);
  return resolved === undefined ? null : (
    <Image
      source={resolved}
      accessibilityLabel=""
      contentFit={contentFit}
      className={className}
      style={[{ width: '100%', aspectRatio }, style]}
    />
  );
}

const DISC = { light: '#FFFFFF8C', dark: '#FFB9D00F' };

/** As it lies on the shelf: on a pale ground, with a disc behind it. */
export function GiftListImage({ className, ...image }: GiftImageProps) {
  const { colorScheme } = useTheme();
  return (
    <View
      className={cn('w-full items-center justify-center overflow-hidden', className)}
      style={{ backgroundColor: FIGMA_COLOR_TOKENS[colorScheme].greyPink }}
    >
      <View
        className="absolute aspect-square h-[88%] rounded-full"
        style={{ backgroundColor: DISC[colorScheme] }}
      />
      <GiftImageBase contentFit="cover" {...image} aspectRatio={GIFT_IMAGE_RATIOS.list} />
    </View>
  );
}
