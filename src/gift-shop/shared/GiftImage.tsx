import { Image, type ImageContentFit } from 'expo-image';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { GIFT_IMAGE_RATIOS } from '@/ui/gifts';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

/**
 * A built-in image, as returned by `require`, or the URL of an image. In browsers, `require`
 * returns an object, although the type is `number`.
 */
export type GiftImageSource = string | number | null | undefined;

export function resolveGiftImageSource(source: GiftImageSource) {
  if (typeof source !== 'string') return source ?? undefined;
  const uri = source.trim();
  return uri ? { uri } : undefined;
}

interface GiftImageProps {
  source: GiftImageSource;
  aspectRatio: number;
  contentFit?: ImageContentFit;
}

/**
 * Shows the image of a gift at full width. The image has no label for screen readers, because the
 * gift's name is next to it.
 */
export function GiftImageBase({ source, aspectRatio, contentFit = 'contain' }: GiftImageProps) {
  const resolvedSource = resolveGiftImageSource(source);
  return resolvedSource === undefined ? null : (
    <Image
      source={resolvedSource}
      accessibilityLabel=""
      contentFit={contentFit}
      style={{ width: '100%', aspectRatio }}
    />
  );
}

const BACKGROUND_DISC_COLORS = { light: '#FFFFFF8C', dark: '#FFB9D00F' };

interface GiftListImageProps {
  source: GiftImageSource;
  className?: string;
}

/** Shows the image of a gift in a list, in front of a pale circle. */
export function GiftListImage({ source, className }: GiftListImageProps) {
  const { colorScheme } = useTheme();
  return (
    <View
      className={cn('w-full items-center justify-center overflow-hidden', className)}
      style={{ backgroundColor: FIGMA_COLOR_TOKENS[colorScheme].greyPink }}
    >
      <View
        className="absolute aspect-square h-[88%] rounded-full"
        style={{ backgroundColor: BACKGROUND_DISC_COLORS[colorScheme] }}
      />
      <GiftImageBase source={source} contentFit="cover" aspectRatio={GIFT_IMAGE_RATIOS.list} />
    </View>
  );
}
