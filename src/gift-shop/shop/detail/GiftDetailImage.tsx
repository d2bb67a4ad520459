import { GiftImageBase, type GiftImageSource } from '../../cart/parts/GiftImage';
import { GIFT_IMAGE_RATIOS } from '@/ui/gifts';

interface GiftDetailImageProps {
  source: GiftImageSource;
  className?: string;
}

/** A gift on its stand. */
export const GiftDetailImage = (image: GiftDetailImageProps) => (
  <GiftImageBase {...image} contentFit="cover" aspectRatio={GIFT_IMAGE_RATIOS.detail} />
);
