import { getSessionGeneration } from '@/core/events';
import type { Contact, LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import type { GenerateOptions, ReplyInput } from '../types';
import type { ChatReplies } from './ChatReplies';

/** What one answer of a role is made from. */
export class ReplyRun {
  readonly id = createId();
  /** The newest messages of the chat, as many as the role receives. */
  readonly window: LocalMessage[];
  private readonly session = getSessionGeneration();

  constructor(
    readonly chat: ChatReplies,
    readonly contact: Contact,
    readonly input: ReplyInput,
    readonly options: GenerateOptions,
  ) {
    const { allMsgs, newMsgs = [] } = options;
    const isNew = (message: LocalMessage) => newMsgs.some(({ id }) => id === message.id);
    const messages = allMsgs ?? [...input.messages.filter((one) => !isNew(one)), ...newMsgs];
    this.window = messages.slice(-(contact.memoryCount || DEFAULT_MEMORY_COUNT));
  }

  get isOutlived(): boolean {
    return getSessionGeneration() !== this.session;
  }

  /** Waits, and goes no further when the session has ended meanwhile. */
  async during<T>(work: Promise<T> | T): Promise<T> {
    const result = await work;
    if (this.isOutlived) throw new Error('The session has ended');
    return result;
  }

  finish(): void {
    this.chat.finish(this.id);
  }
}
