import { useTranslation } from '@/core/i18n/useTranslation';
import type { GiftMessageContent } from '@/model';
import { getGiftImageAsset } from '@/ui/gifts';
import { GiftCard } from './GiftCard';

const openedGiftImage: number = require('../../../../assets/images/gift-message-opened.png');

interface GiftMessageProps {
  action: Pick<GiftMessageContent, 'productCode'>;
  onPress?: () => void;
}

/** A message about a gift that the role has opened. */
export function GiftMessage({ action: { productCode }, onPress }: GiftMessageProps) {
  const { t } = useTranslation();
  return (
    <GiftCard
      image={productCode ? getGiftImageAsset(productCode, 'message') : openedGiftImage}
      caption={t('礼物已经拆开')}
      onPress={onPress}
    />
  );
}
