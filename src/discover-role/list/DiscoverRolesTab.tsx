import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Navbar } from '@/ui/kit';
import { RoleList } from './RoleList';

/** The roles that creators have published, for everybody to chat with. */
export function DiscoverRolesTab() {
  const { t, i18n } = useTranslation();
  return (
    <View className="flex-1 bg-background">
      <Navbar title={t('角色广场')} titleAlign="left" showBack={false} />
      {/* Another language has roles of its own, and is read from the beginning. */}
      <RoleList key={i18n.language} />
    </View>
  );
}
