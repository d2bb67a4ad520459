import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { ReportReasonSheet, type ReportReasonId } from './ReportReasonSheet';

interface ReportModalProps {
  visible: boolean;
  /**
   * Sends the report. Despite its name, this function is called when the user presses OK, before
   * anything has succeeded. If it rejects, the modal shows an error and stays open.
   */
  onSuccess: (reason: ReportReasonId) => Promise<void>;
  onClose: () => void;
}

/** Asks the user for the reason for a report, sends the report, and shows whether it was sent. */
export const ReportModal = ({ visible, ...sheet }: ReportModalProps) =>
  visible ? <ReportSheet {...sheet} /> : null;

function ReportSheet({ onSuccess: sendReport, onClose }: Omit<ReportModalProps, 'visible'>) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const { isBusy, run } = useExclusiveTask();

  const send = (reason: ReportReasonId) =>
    run(async () => {
      const { isStillCurrent } = startScreenTask();
      try {
        await sendReport(reason);
      } catch (error) {
        showErrorToast(error, t('举报失败'));
        return;
      }
      toast.success(t('举报成功'));
      if (isStillCurrent()) onClose();
    });

  return (
    <ReportReasonSheet
      isBusy={isBusy}
      onConfirm={(reason) => void send(reason)}
      onClose={onClose}
    />
  );
}
