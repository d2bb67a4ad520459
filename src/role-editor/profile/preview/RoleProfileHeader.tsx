import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { BackGlass, RoleProfileChromeButton } from '@/ui/kit';
import { useHeaderPosition } from '@/ui/kit/useHeaderPosition';

interface RoleProfileHeaderProps {
  onClose: () => void;
  right?: ReactNode;
}

export function RoleProfileHeader({ onClose, right }: RoleProfileHeaderProps) {
  const { t } = useTranslation();
  const { top } = useHeaderPosition();
  return (
    <View
      pointerEvents="box-none"
      className="absolute inset-x-0 top-0 z-10 flex-row justify-between px-4"
      style={{ paddingTop: top + 2 }}
    >
      <RoleProfileChromeButton accessibilityLabel={t('返回')} onPress={onClose}>
        <BackGlass size={40} />
      </RoleProfileChromeButton>
      {right ?? <View className="h-10 w-10" pointerEvents="none" />}
    </View>
  );
}
