import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Modal } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { toast } from '@/platform/toast';
import { ConfirmModal } from '@/ui/kit';
import { useAuth } from '../auth/useAuth';
import { SettingRow } from './SettingRow';

/** Signs out, after asking. */
export function LogoutRow() {
  const { t } = useTranslation();
  const { logout } = useAuth();
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);

  const signOut = async () => {
    close();
    try {
      await logout();
      toast.success(t('退出登录成功'));
    } catch {
      toast.error(t('退出失败'));
    }
  };

  return (
    <>
      <SettingRow
        title={t('退出登录')}
        onPress={() => {
          sensorTrack.click('settings_click', { content_info: { content: 'logout_click' } });
          setIsAsking(true);
        }}
      />
      <Modal transparent animationType="fade" visible={isAsking} onRequestClose={close}>
        <ConfirmModal
          modalType="logout"
          title={t('退出登录')}
          message={t('退出后将清空本地数据，备份数据到云端。您确定要退出吗？')}
          confirmText={t('确认退出')}
          onConfirm={() => void signOut()}
          onClose={close}
        />
      </Modal>
    </>
  );
}
