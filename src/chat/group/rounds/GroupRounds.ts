import type { GroupMember } from '@/model';
import type { GroupDirectorOutput } from '../director';
import { GROUP_DEFAULT_PAUSE_MS } from '../records/groupConstants';
import { pause, untilAborted } from './aborting';
import { registerRound } from './cancelGroupRound';
import { runGroupRound } from './runGroupRound';
import type { GroupRoundMessage, GroupRoundRequest, GroupRoundResult } from './types';

const ABORTED: GroupRoundResult = { status: 'aborted' };

const random = (min: number, max: number): number => min + Math.floor(Math.random() * (max - min));

/** What each speaker says in a row. */
function toTurns({ turns }: GroupDirectorOutput, members: GroupMember[]): GroupRoundMessage[][] {
  let sequence = 0;
  return turns.flatMap(({ speakerId, sentences }) => {
    const member = members.find(({ roleId }) => roleId === speakerId);
    if (!member) return [];
    const sender = { senderId: speakerId, senderName: member.name, senderAvatar: member.avatar };
    return [sentences.map((sentence) => ({ sequence: sequence++, ...sender, sentence }))];
  });
}

/**
 * The rounds that one screen has begun. They ask the AI side by side, and say what it wrote one
 * after the other, in the order in which they began.
 */
export class GroupRounds {
  private readonly owner = Symbol('group-ai-scheduler');
  private readonly running = new Set<AbortController>();
  /** Resolves when all rounds so far have nothing more to say. */
  private delivery: Promise<void> = Promise.resolve();

  constructor(private readonly onBusy: (isBusy: boolean) => void = () => undefined) {}

  async run(request: GroupRoundRequest): Promise<GroupRoundResult> {
    const round = new AbortController();
    const previous = this.delivery;
    let settle = (): void => undefined;
    const delivered = new Promise<void>((resolve) => (settle = resolve));
    this.delivery = previous.then(() => delivered);
    this.running.add(round);
    this.onBusy(true);
    const unregister = registerRound(this.owner, round, request.schedulerKey);
    try {
      return await play(request, round.signal, previous);
    } catch (error) {
      if (round.signal.aborted) return ABORTED;
      throw error;
    } finally {
      settle();
      unregister();
      this.running.delete(round);
      this.onBusy(this.running.size > 0);
    }
  }

  cancel(): void {
    const rounds = [...this.running];
    this.running.clear();
    rounds.forEach((round) => round.abort());
    this.onBusy(false);
  }
}

async function play(
  request: GroupRoundRequest,
  signal: AbortSignal,
  previous: Promise<void>,
): Promise<GroupRoundResult> {
  const output = await runGroupRound({ ...request, signal });
  const turns = toTurns(output, request.members);
  const { memories } = output;
  await untilAborted(previous, signal);
  if (signal.aborted) return ABORTED;
  await request.onRoundReady?.({ messages: turns.flat(), memories }, signal);

  for (const [place, turn] of turns.entries()) {
    const { sentenceMin, sentenceMax, memberMin, memberMax } = GROUP_DEFAULT_PAUSE_MS;
    if (place > 0) await pause(random(memberMin, memberMax), signal);
    for (const [index, message] of turn.entries()) {
      if (index > 0) await pause(random(sentenceMin, sentenceMax), signal);
      if (signal.aborted) return ABORTED;
      await request.onSenderMessage?.(message);
    }
  }
  return signal.aborted ? ABORTED : { status: 'completed' };
}
