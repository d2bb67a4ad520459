import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { ConfirmDialog, FullScreenLoading, ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { RoleRecalledMessageModal } from '../../message/recalled';
import type { useConfirmMessageRecall } from './useConfirmMessageRecall';
import type { useRecalledMessageViewer } from './useRecalledMessageViewer';

interface MessageRecallModalsProps {
  recallConfirmation: ReturnType<typeof useConfirmMessageRecall>;
  recalledMessageViewer: ReturnType<typeof useRecalledMessageViewer>;
  contact?: Contact;
}

/**
 * The modals for recalled messages:
 * - The confirmation before the user recalls a message.
 * - The confirmation of the price for viewing a message that the role has recalled, and the viewer.
 */
export function MessageRecallModals({
  recallConfirmation,
  recalledMessageViewer,
  contact,
}: MessageRecallModalsProps) {
  const { t } = useTranslation();
  return (
    <>
      <ConfirmDialog
        show={recallConfirmation.isAsking}
        title={recallConfirmation.title}
        message={t('对方可能已经看过该消息')}
        confirmText={t('撤回')}
        onConfirm={() => void recallConfirmation.confirm()}
        onClose={recallConfirmation.cancel}
      />
      <ConfirmDialog
        show={recalledMessageViewer.isAsking}
        isBusy={recalledMessageViewer.isBusy}
        title={recalledMessageViewer.title}
        confirmText={t('立即查看')}
        cancelText={t('取消')}
        onConfirm={() => void recalledMessageViewer.confirm()}
        onClose={recalledMessageViewer.cancel}
      >
        <ThemedText
          type="md"
          className="text-center text-text/80"
          style={{ lineHeight: scaleFontSizeInBrowsers(20) }}
        >
          {t('解锁角色撤回的消息，每条消耗3pirra')}
        </ThemedText>
        <ThemedText type="sm" className="mt-3 text-center text-text/70">
          {t('下次不再提醒')}
        </ThemedText>
      </ConfirmDialog>
      <FullScreenLoading
        visible={recalledMessageViewer.isBusy && !recalledMessageViewer.isAsking}
      />
      {contact ? (
        <RoleRecalledMessageModal
          visible={recalledMessageViewer.shown !== undefined}
          message={recalledMessageViewer.shown}
          contact={contact}
          onClose={recalledMessageViewer.close}
        />
      ) : null}
    </>
  );
}
