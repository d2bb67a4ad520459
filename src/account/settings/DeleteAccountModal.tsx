import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmModal, DANGER_TEXT_CLASS, FullScreenLoading } from '@/ui/kit';
import { useAuth } from '../auth/useAuth';

/**
 * Deletes the account after two confirmations. If the deletion fails, the modal stays open. On
 * success, the user is signed out, which closes the modal together with its screen.
 */
export function DeleteAccountModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { deactivateAccount } = useAuth();
  const [isSure, setIsSure] = useState(false);
  const [isBusy, setIsBusy] = useState(false);

  const deleteAccount = async () => {
    setIsBusy(true);
    try {
      await deactivateAccount();
    } catch {
      // `deactivateAccount` has already shown the error.
    } finally {
      setIsBusy(false);
    }
  };

  const question = isSure
    ? {
        title: t('账号注销最终确认'),
        message: t('注销账号是不可恢复的操作，所有的账号信息将会被永久清除且无法恢复。'),
        messageClassname: `font-semibold ${DANGER_TEXT_CLASS}`,
        onConfirm: () => void deleteAccount(),
      }
    : {
        title: t('注销账号'),
        message: t(
          '确认注销账号吗？我们将在7日内处理你的注销申请，期间如果重新登录，该申请将被取消。',
        ),
        onConfirm: () => setIsSure(true),
      };

  return (
    <>
      {/* Show both questions in the same `ConfirmModal`, without a `key`. Its button ignores a double
      press, which would otherwise also answer the second question. */}
      <ConfirmModal
        modalType="delete-account"
        confirmText={t('确认注销')}
        onClose={onClose}
        {...question}
      />
      <FullScreenLoading visible={isBusy} />
    </>
  );
}
