import { inTurn, startSessionWork } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  updateCommunitySettings,
  type CommunityInfo,
  type CommunityOwner,
  type CommunityServerSettings,
} from '../api';
import { infoQuery } from './communityQueries';

type Changes = Partial<CommunityServerSettings>;

/** The changes that the server has not answered yet, above what it has said last. */
interface Pending {
  confirmed?: CommunityServerSettings;
  waiting: Changes[];
}

const pending = new Map<string, Pending>();

/**
 * Changes show at once and go to the server one after the other: each answer holds all settings,
 * and an early one would turn a later switch back.
 */
export async function changeSettings(owner: CommunityOwner, changes: Changes): Promise<void> {
  const { queryKey } = infoQuery(owner);
  const record = queryKey.join('/');
  const { isOutlived } = startSessionWork();
  const settings = pending.get(record) ?? {
    confirmed: queryClient.getQueryData(queryKey)?.settings,
    waiting: [],
  };
  pending.set(record, settings);

  const show = (answer?: CommunityInfo) => {
    const info = answer ?? queryClient.getQueryData(queryKey);
    const { confirmed, waiting } = settings;
    if (!info || !confirmed) return;
    const shown = Object.assign({}, confirmed, ...waiting) as CommunityServerSettings;
    queryClient.setQueryData(queryKey, { ...info, settings: shown });
  };

  settings.waiting.push(changes);
  const sending = inTurn(record, () => updateCommunitySettings(owner.botId, changes)).finally(
    () => {
      settings.waiting.splice(settings.waiting.indexOf(changes), 1);
      if (settings.waiting.length === 0) pending.delete(record);
    },
  );
  // What is being read may be older than the change.
  await queryClient.cancelQueries({ queryKey });
  show();
  try {
    const answer = await sending;
    settings.confirmed = answer.settings;
    show(answer);
  } catch (failure) {
    if (!isOutlived()) {
      show();
      // The first reading was given up for this change.
      const isUnknown = !queryClient.getQueryData(queryKey);
      if (isUnknown) void queryClient.invalidateQueries({ queryKey, exact: true });
    }
    throw failure;
  }
}
