import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { EmptyState, Navbar } from '@/ui/kit';
import { MomentsPicture } from '@/ui/pictures';

/** The feed of moments, in which there are none yet. */
export function Moments() {
  const { t } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar title={t('动态')} titleAlign="left" showBack={false} />
      <EmptyState pic={<MomentsPicture />} title={t('暂无动态')} hideDescription />
    </View>
  );
}
