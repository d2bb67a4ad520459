import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import { Navbar, SettingGroup, SettingRow } from '@/ui/kit';
import { DeleteAccountModal } from './DeleteAccountModal';
import { LinkRow } from './LinkRow';

/** The settings page "Other", with the backup of moments and the deletion of the account. */
export function BackupAndAccountDeletionSettings() {
  const { t } = useTranslation();
  const [isDeleting, setIsDeleting] = useState(false);

  return (
    <View className="flex-1 bg-background">
      <Navbar transparent title={t('其他')} />
      <ScrollView contentContainerClassName="gap-3 px-4 pb-8 pt-3">
        <SettingGroup>
          <LinkRow title={t('动态备份')} analyticsName="settings_data_upload" to="/more/syncData" />
        </SettingGroup>
        <SettingGroup>
          <SettingRow title={t('注销账户')} onPress={() => setIsDeleting(true)} />
        </SettingGroup>
      </ScrollView>
      {isDeleting ? <DeleteAccountModal onClose={() => setIsDeleting(false)} /> : null}
    </View>
  );
}
