import { useTranslation } from 'react-i18next';
import { toast } from '@/platform/toast';
import { ConfirmModal } from '@/ui/kit';
import { useAuth } from '../auth/useAuth';

export function LogoutModal({ show, onClose }: { show: boolean; onClose: () => void }) {
  const { t } = useTranslation();
  const { logout } = useAuth();

  const signOut = async () => {
    onClose();
    try {
      await logout();
      toast.success(t('退出登录成功'));
    } catch {
      toast.error(t('退出失败'));
    }
  };

  return (
    <ConfirmModal
      modalType={show ? 'logout' : null}
      title={t('退出登录')}
      message={t('退出后将清空本地数据，备份数据到云端。您确定要退出吗？')}
      confirmText={t('确认退出')}
      onConfirm={() => void signOut()}
      onClose={onClose}
    />
  );
}
