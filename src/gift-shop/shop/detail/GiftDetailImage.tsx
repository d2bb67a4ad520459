import { GIFT_IMAGE_RATIOS } from '@/ui/gifts';
import { GiftImageBase, type GiftImageSource } from '../../shared/GiftImage';

export const GiftDetailImage = ({ source }: { source: GiftImageSource }) => (
  <GiftImageBase source={source} contentFit="cover" aspectRatio={GIFT_IMAGE_RATIOS.detail} />
);
