import type { CommunityAutoPostSettings, CommunityInfo } from '@/community/api';
import type { BackendContext } from '../context';

interface CommunityRow {
  bot_id: string;
  status: CommunityInfo['status'];
  settings: string;
  /** Whether the first posts have been generated. Only the first posts are free for the user. */
  has_begun: number;
}

/**
 * If the backend stopped while posts or comments were being written, marks that work as failed,
 * because it will never end.
 */
export const markInterruptedAiPostsAsFailed = ({ db }: BackendContext) =>
  db.prepare(`UPDATE communities SET status = 'FAILED' WHERE status = 'GENERATING'`).run();

export function getOrCreateCommunity({ db }: BackendContext, botId: string): CommunityRow {
  db.prepare('INSERT OR IGNORE INTO communities (bot_id) VALUES (?)').run(botId);
  return db.prepare('SELECT * FROM communities WHERE bot_id = ?').get(botId) as CommunityRow;
}

export function toCommunityInfo({ status, settings, has_begun }: CommunityRow): CommunityInfo {
  return {
    status,
    settings: JSON.parse(settings) as CommunityAutoPostSettings,
    generationPricing: { postsFree: { canUseFreeNow: has_begun === 0 } },
  };
}

export const setCommunityStatus = (
  { db }: BackendContext,
  botId: string,
  status: CommunityInfo['status'],
) => db.prepare('UPDATE communities SET status = ? WHERE bot_id = ?').run(status, botId);

export const updateCommunitySettings = (
  { db }: BackendContext,
  botId: string,
  changes: Partial<CommunityAutoPostSettings>,
) =>
  db
    .prepare('UPDATE communities SET settings = json_patch(settings, ?) WHERE bot_id = ?')
    .run(JSON.stringify(changes), botId);
