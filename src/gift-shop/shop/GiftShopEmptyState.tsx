import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/ui/kit';

const emptyCabinetImage = require('../../../assets/economy/shop/empty-cabinet.png') as number;

/** Shown if there are no gifts, or if they could not be loaded. */
export function GiftShopEmptyState({ onReload }: { onReload: () => void }) {
  const { t } = useTranslation();
  return (
    <ErrorState
      pic={
        <Image
          source={emptyCabinetImage}
          accessibilityLabel=""
          style={{ width: 200, height: 200 }}
        />
      }
      title={t('网络开小差啦')}
      onRetry={onReload}
    />
  );
}
