import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { ConfirmDialog, FullScreenLoading, ThemedText } from '@/ui/kit';
import { toTextSize } from '@/ui/theme/toTextSize';
import { RoleRecalledMessageModal } from '../../message/recalled';
import type { useMessageRecall } from './useMessageRecall';
import type { useRecalledMessageViewer } from './useRecalledMessageViewer';

interface RecallModalsProps {
  recall: ReturnType<typeof useMessageRecall>;
  peek: ReturnType<typeof useRecalledMessageViewer>;
  contact?: Contact;
}

export function RecallModals({ recall, peek, contact }: RecallModalsProps) {
  const { t } = useTranslation();
  return (
    <>
      <ConfirmDialog
        show={recall.isAsking}
        title={recall.title}
        message={t('对方可能已经看过该消息')}
        confirmText={t('撤回')}
        onConfirm={() => void recall.confirm()}
        onClose={recall.cancel}
      />
      <ConfirmDialog
        show={peek.isAsking}
        isBusy={peek.isBusy}
        title={peek.title}
        confirmText={t('立即查看')}
        cancelText={t('取消')}
        onConfirm={() => void peek.confirm()}
        onClose={peek.cancel}
      >
        <ThemedText
          type="md"
          className="text-center text-text/80"
          style={{ lineHeight: toTextSize(20) }}
        >
          {t('解锁角色撤回的消息，每条消耗3pirra')}
        </ThemedText>
        <ThemedText type="sm" className="mt-3 text-center text-text/70">
          {t('下次不再提醒')}
        </ThemedText>
      </ConfirmDialog>
      <FullScreenLoading visible={peek.isBusy && !peek.isAsking} />
      {contact ? (
        <RoleRecalledMessageModal
          visible={peek.shown !== undefined}
          message={peek.shown}
          contact={contact}
          onClose={peek.close}
        />
      ) : null}
    </>
  );
}
