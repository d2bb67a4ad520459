import { OutlivedError, startSessionWork } from '@/core/events';
import {
  getContacts,
  isImmersiveRoleplayEnabled,
  pendingBubbleChangeAtom,
  store,
  type PendingBubbleChange,
} from '@/core/state';
import { readContent, type Contact, type LocalMessage, type StoredAction } from '@/model';
import { createId } from '@/platform/ids';
import { ownsChats } from '@/store';
import { getGenerationTriggerUserMessageId } from './generationGuard';
import { buildRecallReactionPrompt, parseUserRecalledMessageAction } from '../../recall/userRecall';
import { getAiJson, type AskModel } from '../../jobs/completionJob';
import { buildBubbleChangePrompt } from '../../prompt/bubbleChangePrompt';
import type { GenerateOptions, ReplyInput } from '../types';
import type { ActiveRun, ChatReplies } from './ChatReplies';
import { readWindow } from './readWindow';

const SAID: StoredAction['type'][] = ['text', 'user_voice'];

/** The role answers something that was said. */
function isTextOrVoiceTrigger(window: readonly LocalMessage[]): boolean {
  const question = window.findLast(({ role }) => role === 'user');
  return question !== undefined && SAID.includes(readContent(question.content).type);
}

/** What one answer of a role is made from. */
export class ReplyRun implements ActiveRun {
  readonly id = createId();
  /** The newest messages of the chat, as many as the role receives. */
  window: LocalMessage[] = [];
  questionId?: string;
  /** The job that writes the reply. */
  jobId?: string;
  /** An event that the role is to react to in this reply. */
  extraContext?: string;
  /** The role answers with a piece of a story. */
  readonly isImmersive: boolean;
  readonly askModel: AskModel;
  private bubbleChange?: PendingBubbleChange;
  private readonly work = startSessionWork();
  private readonly hadChats = ownsChats();

  constructor(
    readonly chat: ChatReplies,
    readonly contact: Contact,
    readonly input: ReplyInput,
    readonly options: GenerateOptions,
  ) {
    this.isImmersive = isImmersiveRoleplayEnabled(contact.id);
    this.askModel = input.askModel ?? getAiJson;
    this.extraContext = options.extraSystemPrompt;
  }

  /** The message whose recall ends this reply; none while the role reacts to an event. */
  get triggerId(): string | undefined {
    return this.extraContext ? undefined : this.questionId;
  }

  /** The time of the chat's newest message, which may come from a device whose clock is ahead. */
  get lastTime(): number {
    return Math.max(this.chat.lastTime, this.window.at(-1)?.createdAt ?? 0);
  }

  /** The session has ended, or another tab has taken the chats over and sees to the answer itself. */
  get isOutlived(): boolean {
    return this.work.isOutlived() || (this.hadChats && !ownsChats());
  }

  get isRoleGone(): boolean {
    return !getContacts().some(({ id }) => id === this.contact.id);
  }

  /** Nobody waits for the reply any more. */
  get isOver(): boolean {
    return this.isOutlived || this.isRoleGone || this.chat.isStopped(this);
  }

  /** Goes no further when the reply is no longer wanted. */
  check(): void {
    if (this.isOver) throw new OutlivedError('The reply is no longer wanted');
  }

  async during<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    this.check();
    return result;
  }

  async readChat(): Promise<void> {
    this.window = await this.during(readWindow(this.contact, this.input.messages, this.options));
    this.questionId = getGenerationTriggerUserMessageId(this.window);
    this.noteRecall();
    this.noteBubbleChange();
  }

  /** The question was taken back unread: asked again, the role reacts to that as it did before. */
  private noteRecall(): void {
    const question = this.window.find(({ id }) => id === this.questionId);
    const recall = question && parseUserRecalledMessageAction(question);
    // As long as the recall is under way, its own reaction is yet to come and ends this reply.
    if (recall && this.chat.isStopped(this)) this.extraContext = buildRecallReactionPrompt(recall);
  }

  /** Roles remark on new bubbles when they talk anyway. */
  private noteBubbleChange(): void {
    const change = store.get(pendingBubbleChangeAtom);
    if (this.extraContext || change?.contactId !== this.contact.id) return;
    if (!isTextOrVoiceTrigger(this.window)) return;
    this.bubbleChange = change;
    this.extraContext = buildBubbleChangePrompt(change);
  }

  /** The role is told once, whatever becomes of the reply. */
  consumeBubbleChange(): void {
    if (this.bubbleChange !== store.get(pendingBubbleChangeAtom)) return;
    store.set(pendingBubbleChangeAtom, null);
  }

  finish(): void {
    this.chat.finish(this.id);
  }
}
