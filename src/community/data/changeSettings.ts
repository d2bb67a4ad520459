import { startSessionWork } from '@/core/events';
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
interface Queue {
  confirmed?: CommunityServerSettings;
  waiting: Changes[];
  last: Promise<unknown>;
}

const queues = new Map<string, Queue>();

/**
 * Changes show at once and go to the server one after the other: each answer holds all settings,
 * and an early one would turn a later switch back.
 */
export async function changeSettings(owner: CommunityOwner, changes: Changes): Promise<void> {
  const { queryKey } = infoQuery(owner);
  const name = queryKey.join('/');
  const work = startSessionWork();
  const queue = queues.get(name) ?? {
    confirmed: queryClient.getQueryData(queryKey)?.settings,
    waiting: [],
    last: Promise.resolve(),
  };
  queues.set(name, queue);

  const show = (answer?: CommunityInfo) => {
    const info = answer ?? queryClient.getQueryData(queryKey);
    const { confirmed, waiting } = queue;
    if (!info || !confirmed) return;
    const settings = Object.assign({}, confirmed, ...waiting) as CommunityServerSettings;
    queryClient.setQueryData(queryKey, { ...info, settings });
  };

  const send = async () => {
    try {
      // A change must not reach the account that signed in while it was waiting.
      await work.during(undefined);
      const answer = await work.during(updateCommunitySettings(owner.botId, changes));
      queue.confirmed = answer.settings;
      return answer;
    } finally {
      queue.waiting.splice(queue.waiting.indexOf(changes), 1);
      if (queue.waiting.length === 0) queues.delete(name);
    }
  };

  queue.waiting.push(changes);
  const sending = queue.last.then(send);
  queue.last = sending.catch(() => undefined);
  // What is being read may be older than the change.
  await queryClient.cancelQueries({ queryKey });
  show();
  try {
    show(await sending);
  } catch (failure) {
    if (!work.isOutlived()) {
      show();
      // The first reading was given up for this change.
      const isUnknown = !queryClient.getQueryData(queryKey);
      if (isUnknown) void queryClient.invalidateQueries({ queryKey, exact: true });
    }
    throw failure;
  }
}
