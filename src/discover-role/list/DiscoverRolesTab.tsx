import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Navbar } from '@/ui/kit';
import { RoleList } from './RoleList';

/** The tab with the published roles of all creators. */
export function DiscoverRolesTab() {
  const { t, i18n } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar title={t('角色广场')} titleAlign="left" showBack={false} />
      {/*
       * The key resets the list when the language changes, because each language has its own roles.
       */}
      <RoleList key={i18n.language} />
    </View>
  );
}
