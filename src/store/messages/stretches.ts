import { sql } from '../db/sql';
import type { Source } from './source';

/** A part of a chat's history: the times from `from` on that lie before `to`. */
export interface Stretch {
  from: number;
  to: number;
}

/** The stretches with another one, the newest first, and those that touch as one. */
export function joinStretch(stretches: readonly Stretch[], added: Stretch): Stretch[] {
  const isApart = ({ from, to }: Stretch) => to < added.from || from > added.to;
  const touching = stretches.filter((stretch) => !isApart(stretch));
  const joined = {
    from: Math.min(added.from, ...touching.map(({ from }) => from)),
    to: Math.max(added.to, ...touching.map(({ to }) => to)),
  };
  return [...stretches.filter(isApart), joined].sort((a, b) => b.to - a.to);
}

export const findStretch = (stretches: readonly Stretch[], time: number): Stretch | undefined =>
  stretches.find(({ from, to }) => from <= time && time < to);

/**
 * The stretches of a chat in which the device has whatever the server had when they were read,
 * newest first. Between them something may be missing.
 */
export async function getCompleteStretches(source: Source, chatId: string): Promise<Stretch[]> {
  const row = await source.first<{ complete_stretches: string | null }>(
    'SELECT complete_stretches FROM sync_meta WHERE chat_id = ?',
    [chatId],
  );
  return JSON.parse(row?.complete_stretches ?? '[]') as Stretch[];
}

/** Notes that another stretch is complete. Two at a time need a transaction each. */
export async function addCompleteStretch(
  source: Source,
  chatId: string,
  added: Stretch,
): Promise<void> {
  const known = await getCompleteStretches(source, chatId);
  const stretches = joinStretch(known, added);
  if (JSON.stringify(stretches) !== JSON.stringify(known)) {
    await setCompleteStretches(source, chatId, stretches);
  }
}

export async function setCompleteStretches(
  source: Source,
  chatId: string,
  stretches: readonly Stretch[],
): Promise<void> {
  const { text, params } = sql`INSERT INTO sync_meta (chat_id, complete_stretches)
    VALUES (${chatId}, ${JSON.stringify(stretches)})
    ON CONFLICT (chat_id) DO UPDATE SET complete_stretches = excluded.complete_stretches`;
  await source.run(text, params);
}
