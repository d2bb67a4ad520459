import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Coin } from '@/ui/icons';
import { ConfirmDialog, ThemedText } from '@/ui/kit';
import { Price } from './Price';

const giftBoxImage = require('../../../assets/images/gifts/unopened-search.png') as number;

interface GiftCheckoutModalProps {
  visible: boolean;
  totalPrice: number;
  contactName?: string;
  onCancel: () => void;
  onConfirm: () => void;
}

export function GiftCheckoutModal({
  visible,
  totalPrice,
  contactName,
  onCancel,
  onConfirm,
}: GiftCheckoutModalProps) {
  const { t } = useTranslation();
  return (
    <ConfirmDialog
      show={visible}
      title={t('确认购买')}
      confirmText={t('确认')}
      cancelText={t('取消')}
      image={
        <Image
          source={giftBoxImage}
          accessibilityLabel=""
          style={{ width: 116, height: 116, marginTop: -82, marginBottom: 14 }}
        />
      }
      onClose={onCancel}
      onConfirm={onConfirm}
    >
      <View className="flex-row items-center gap-1.5">
        <ThemedText type="moment">{t('共计').trim()}</ThemedText>
        <Coin size={20} />
        <Price amount={totalPrice} size={24} unitClassName="text-[15px] font-normal text-text" />
      </View>
      <ThemedText type="moment" className="mt-1 text-center text-text/70">
        {contactName ? t('是否确认购买并送给') + contactName : t('是否确认购买并送给TA')}
      </ThemedText>
    </ConfirmDialog>
  );
}
