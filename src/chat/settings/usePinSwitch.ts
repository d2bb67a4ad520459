import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { startSessionWork } from '@/core/events';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import { pinContact, unpinContact } from '@/roles/contacts';
import type { ChatSettings } from './useChatSettings';

/** Pins a chat or releases it, as soon as the server has agreed. */
export function usePinSwitch({ id, serverId }: Contact, { save }: ChatSettings) {
  const { t } = useTranslation();

  const tellServer = async (botId: string, pinned: boolean): Promise<boolean> => {
    let failure: unknown;
    try {
      const answer = await (pinned ? pinContact : unpinContact)(botId);
      if (answer?.success === true) return true;
    } catch (error) {
      failure = error;
    }
    tellOnce(failure, t(pinned ? '置顶失败，请稍后重试' : '取消置顶失败，请稍后重试'));
    return false;
  };

  return async (pinned: boolean): Promise<void> => {
    const { isOutlived } = startSessionWork();
    if (serverId && !(await tellServer(serverId, pinned))) return;
    if (isOutlived()) return;
    save('pinned', pinned);
    changeRole(id, { pinnedAt: pinned ? Date.now() : undefined });
    sensorTrack.click(pinned ? 'turn_on_click' : 'turn_off_click', {
      content_info: { title: 'pin' },
    });
  };
}
