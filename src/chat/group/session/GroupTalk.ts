import { getFailureWords, isAuditRejectError, type AuditRejectError } from '@/ai';
import { EMPTY_REPLY, UNREADABLE_REPLY } from '@/ai/pipeline/run/replyFailure';
import { isRefused } from '@/core/api';
import { isInsufficientBalanceError, tellInsufficientBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getChatSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { ChatGroup, LocalMessage } from '@/model';
import { toast } from '@/platform/toast';
import { ownsChats } from '@/store';
import type { OpenChat } from '../../session/OpenChat';
import { claimUnansweredReplies, oweReply, readDueReplies } from '../../session/replies/dueReplies';
import { deleteFromChat } from '../../session/sending/editMessages';
import { GroupReplyError } from '../director';
import {
  appendGroupMemories,
  shouldExtractGroupMemoriesThisRound,
  syncGroupMemoriesToContacts,
  type GroupMemory,
} from '../memories';
import { changeGroup } from '../records/changeGroup';
import { refreshGroups } from '../records/refreshGroups';
import type { GroupRoundRequest, GroupRoundResult } from '../rounds';
import { GREETING, GREETING_REQUEST } from './greetingPrompt';
import { trackRoundFailure } from './groupTracking';
import { showEndInList } from './preview';
import {
  EmptyGroupError,
  findMembers,
  getOpenGroup,
  readRoundContext,
  type RoundContext,
} from './readRound';
import { RoundDebt } from './RoundDebt';
import { RoundDelivery } from './RoundDelivery';

const SELF_HARM = 'self_harm_or_suicidal_ideation';

interface GroupTalkInput {
  /** The group's id on this device. */
  groupId: string;
  chat: OpenChat;
  runRound: (request: GroupRoundRequest) => Promise<GroupRoundResult>;
  /** What the user is to read about a failure, or null when the answer comes after all. */
  onFailure: (message: string | null) => void;
  /** The user may be in danger. */
  onCrisis: () => void;
  /** A round has been paid for. */
  onEnd: () => unknown;
}

type Ask = RoundContext & Pick<GroupRoundRequest, 'members' | 'extractMemories'>;

/** What the members of a group say, as long as one screen asks them. It never rejects. */
export class GroupTalk {
  /** The user's messages to which a round had something to say. */
  private readonly answeredIds = new Set<string>();
  /** What is owed and not asked for yet, by the message to answer. */
  private readonly debts = new Map<string, RoundDebt>();

  constructor(private readonly input: GroupTalkInput) {}

  /** Has a new group speak first, and any group give the answers upon which the app was closed. */
  async resume(): Promise<void> {
    const { groupId, chat, onFailure } = this.input;
    if (getOpenGroup(groupId)?.kickoffPending) {
      oweReply(chat.chatId, [GREETING_REQUEST]);
      changeGroup(groupId, { kickoffPending: undefined });
    }
    await readDueReplies();
    if (!ownsChats() || !chat.isOnScreen()) return;
    const asked = [GREETING_REQUEST, ...chat.getView().messages];
    for (const due of await claimUnansweredReplies(chat.chatId, asked)) {
      onFailure(null);
      const debt = new RoundDebt(chat.chatId, due);
      void (due.messageId === GREETING_REQUEST.id ? this.greet(debt) : this.give(debt));
    }
  }

  /** From now on the message gets its answer, also when the app is closed before `answer`. */
  owe(question: LocalMessage): void {
    const debt = this.debts.get(question.id) ?? RoundDebt.for(this.input.chat.chatId, question);
    if (debt) this.debts.set(question.id, debt);
  }

  /** Has the group answer what is there: a message that says something new, or once more the last. */
  async answer(question = findQuestion(this.input.chat)): Promise<void> {
    if (!question) return this.give();
    this.owe(question);
    const debt = this.debts.get(question.id);
    this.debts.delete(question.id);
    return this.give(debt);
  }

  private async give(debt?: RoundDebt): Promise<void> {
    const isEnded = await this.play('runRound', debt, async (group) => {
      const extractMemories =
        group.memorySyncEnabled === true &&
        shouldExtractGroupMemoriesThisRound(group.interactionCount);
      const members = await findMembers(group);
      const round = await readRoundContext(this.input.chat, group, members);
      return { ...round, members, extractMemories };
    });
    if (isEnded) this.input.onEnd();
  }

  private async greet(debt: RoundDebt): Promise<void> {
    await this.play('kickoff round', debt, async (group) => ({
      members: await findMembers(group),
      context: [GREETING],
      askedIds: [],
    }));
  }

  /** Answers whether the session still lasts. */
  private async play(
    label: 'runRound' | 'kickoff round',
    owed: RoundDebt | undefined,
    prepare: (group: ChatGroup) => Promise<Ask>,
  ): Promise<boolean> {
    const { groupId, chat, runRound } = this.input;
    const { answeredIds } = this;
    const chatSignal = getChatSignal(chat.chatId);
    const isOver = () => chatSignal.aborted || !ownsChats() || !getOpenGroup(groupId);
    const delivery = new RoundDelivery(groupId, chat, isOver);
    let askedIds: string[] = [];
    let debt = owed;
    let jobId = debt?.jobId;
    try {
      const group = getOpenGroup(groupId);
      const ask = group && (await prepare(group));
      if (!ask || isOver()) return !chat.session.aborted;
      askedIds = ask.askedIds;
      const { members, context, extractMemories = false } = ask;
      await runRound({
        schedulerKey: groupId,
        members,
        context,
        cid: group.cid || groupId,
        enableMemories: group.memorySyncEnabled === true,
        extractMemories,
        jobId,
        idempotencyKey: debt?.idempotencyKey,
        onJob(state, id) {
          jobId = id;
          debt?.onJob(state, id);
        },
        onRoundReady: async ({ messages, memories }, signal) => {
          askedIds.forEach((id) => answeredIds.add(id));
          const onSafe = () => {
            if (label === 'runRound') this.keep(memories, extractMemories);
          };
          await delivery.begin(messages, signal, { jobId, onSafe });
          debt?.settle();
        },
        onSenderMessage: delivery.say,
      });
    } catch (error) {
      if (!isOver()) {
        await debt?.fail();
        debt = undefined;
        if (!isOver()) await this.fail(error, askedIds, label);
      }
    } finally {
      debt?.end(chat.session.aborted || !ownsChats());
      delivery.end();
    }
    return !chat.session.aborted;
  }

  private keep(memories: GroupMemory[], isExtracting: boolean): void {
    const { groupId } = this.input;
    changeGroup(groupId, ({ interactionCount = 0 }) => ({
      interactionCount: interactionCount + 1,
    }));
    if (!isExtracting) return;
    appendGroupMemories(
      groupId,
      memories.map(({ content }) => content),
    );
    syncGroupMemoriesToContacts(memories).catch((error: unknown) =>
      logger.warning('[group] sync contact memories failed', error),
    );
  }

  private async fail(error: unknown, askedIds: string[], label: string): Promise<void> {
    const { groupId, chat, onFailure, onCrisis } = this.input;
    if (isAuditRejectError(error)) {
      const refused = askedIds.filter((id) => !this.answeredIds.has(id));
      if (refused.length > 0) {
        deleteFromChat(chat.latest, refused);
        void showEndInList(groupId, chat);
      }
      if ((error as AuditRejectError).rejectWarning === SELF_HARM) onCrisis();
      return;
    }
    if (isInsufficientBalanceError(error)) {
      tellInsufficientBalance();
      return;
    }
    if (error instanceof EmptyGroupError) {
      toast.error(i18n.t('群里没有角色了，请在群聊设置中邀请'));
      return;
    }
    if (await this.isGone(error)) return;
    trackRoundFailure(groupId, error);
    logger.warning(`[group] ${label} failed`, error instanceof Error ? error.name : undefined);
    onFailure(describe(error));
  }

  /** Whether another device has dismissed the group. The list of chats, and its screen, follow. */
  private async isGone(error: unknown): Promise<boolean> {
    if (!isRefused(error, [404, 410])) return false;
    // Without an answer the user reads what the round has failed of.
    await refreshGroups().catch(() => undefined);
    return !getOpenGroup(this.input.groupId);
  }
}

const findQuestion = (chat: OpenChat): LocalMessage | undefined =>
  chat.latest.getView().messages.findLast(({ role }) => role === 'user');

function describe(error: unknown): string {
  // Its message ends with the whole reply.
  if (error instanceof GroupReplyError && error.kind === 'unparsable') {
    return i18n.t(UNREADABLE_REPLY);
  }
  return getFailureWords(error, EMPTY_REPLY);
}
