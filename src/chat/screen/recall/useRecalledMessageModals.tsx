import { useTranslation } from 'react-i18next';
import { ConfirmDialog, FullScreenLoading, ThemedText } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { RoleRecalledMessageModal } from '../../message/recalled';
import {
  useRecalledMessageViewer,
  type RecalledMessageViewerInput,
} from './useRecalledMessageViewer';

/**
 * Returns a function that opens a message that the role has recalled, and its modals: one asks the
 * user to confirm the price, and the other shows the message.
 */
export function useRecalledMessageModals(input: RecalledMessageViewerInput) {
  const { t } = useTranslation();
  const viewer = useRecalledMessageViewer(input);
  const modals = (
    <>
      <ConfirmDialog
        show={viewer.isAsking}
        isBusy={viewer.isPaying}
        title={viewer.title}
        confirmText={t('立即查看')}
        cancelText={t('取消')}
        onConfirm={() => void viewer.confirmPrice()}
        onClose={viewer.declinePrice}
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
      <FullScreenLoading visible={viewer.isPaying && !viewer.isAsking} />
      {input.contact ? (
        <RoleRecalledMessageModal
          visible={viewer.shown !== undefined}
          message={viewer.shown}
          contact={input.contact}
          onClose={viewer.closeMessage}
        />
      ) : null}
    </>
  );
  return { open: viewer.open, modals };
}
