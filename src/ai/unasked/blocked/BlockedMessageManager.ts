import { AbortedError, getSessionSignal } from '@/core/events';
import { readStoredJson, SyncStorage } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import {
  BlockedMessageType,
  FIRST_MESSAGE_DELAY,
  MAX_ATTEMPTS,
  RANDOM_MESSAGE_DELAY,
  REACTIVE_UNBLOCK_DELAY,
  UNBLOCK_PROBABILITY,
  UNBLOCK_REACTION_DELAY,
  type BlockedContact,
  type BlockedFlow,
  type BlockedFlowRecord,
  type Range,
  type SendBlockedMessage,
} from './blockedFlow';

const RECORD_PREFIX = 'blocked_flow:';

const isOfficial = ({ id }: Contact): boolean => id === OFFICIAL_ASSISTANT_ID;

/**
 * Times and counts what roles write when the user blocks them or lifts the block. What they say,
 * and what a block changes, is up to the callbacks.
 */
export class BlockedMessageManager {
  private readonly flows = new Map<string, BlockedFlow>();
  private onSendMessage?: SendBlockedMessage;
  private onBlockUser?: (contactId: string) => unknown;
  private onUnblockUser?: (contactId: string) => unknown;

  /**
   * Lets a blocked role write until it has had enough and blocks the user in turn. There is one
   * flow for each role. A flow that is cancelled while it waits rejects with "Aborted".
   */
  async startFlow(contact: Contact): Promise<void> {
    const { id } = contact;
    if (isOfficial(contact) || this.flows.has(id)) return;
    const record = this.loadFlow(id);
    const flow: BlockedFlow = {
      controller: new AbortController(),
      attempts: record?.attempts ?? 0,
      startedAt: record?.startedAt ?? Date.now(),
      maxAttempts: record?.maxAttempts || this.rand(MAX_ATTEMPTS),
    };
    this.flows.set(id, flow);
    const session = getSessionSignal();
    // By the end of a message another flow may have taken the place of this one.
    const isCurrent = () => this.flows.get(id) === flow;
    const goesOn = () => isCurrent() && !session.aborted;
    try {
      await this.delay(this.rand(FIRST_MESSAGE_DELAY), flow.controller.signal);
      await this.sendNext(contact, flow);
      while (goesOn() && flow.attempts < flow.maxAttempts) {
        await this.delay(this.rand(RANDOM_MESSAGE_DELAY), flow.controller.signal);
        const { attempts: blockAttempts, maxAttempts: blockMaxAttempts } = flow;
        await this.sendNext({ ...contact, blockAttempts, blockMaxAttempts }, flow);
      }
      if (goesOn()) void this.onBlockUser?.(id);
    } finally {
      if (isCurrent()) {
        this.flows.delete(id);
        this.clearFlow(id);
      }
    }
  }

  /** A message that is being written is still delivered. */
  cancelFlow(contactId: string): void {
    const flow = this.flows.get(contactId);
    if (!flow) return;
    this.flows.delete(contactId);
    this.clearFlow(contactId);
    flow.controller.abort();
  }

  cancelAllFlows(): void {
    this.getAllActiveFlowIds().forEach((id) => this.cancelFlow(id));
  }

  /** The role answers that the user has lifted the block. */
  async unblockReaction(contact: Contact): Promise<void> {
    if (isOfficial(contact)) return;
    this.cancelFlow(contact.id);
    if (!(await this.reactAfter(UNBLOCK_REACTION_DELAY))) return;
    await this.onSendMessage?.(contact, BlockedMessageType.UNBLOCKED);
  }

  /** The user has blocked a role that blocks the user: it may give in. */
  async onUserBlockAI(contact: Contact): Promise<void> {
    if (isOfficial(contact) || Math.random() >= UNBLOCK_PROBABILITY) return;
    void this.onUnblockUser?.(contact.id);
    // Its flow may be cancelled, which is no failure.
    this.reactiveUnblockReaction(contact).catch(() => undefined);
  }

  async reactiveUnblockReaction(contact: Contact): Promise<void> {
    if (isOfficial(contact)) return;
    if (!(await this.reactAfter(REACTIVE_UNBLOCK_DELAY))) return;
    await this.onSendMessage?.(contact, BlockedMessageType.REACTIVE_UNBLOCK);
    await this.startFlow(contact);
  }

  rand({ min, max }: Range): number {
    return min + Math.floor(Math.random() * (max - min));
  }

  delay(ms: number, signal?: AbortSignal): Promise<void> {
    return new Promise((resolve, reject) => {
      const abort = () => {
        clearTimeout(timer);
        reject(new AbortedError('Aborted'));
      };
      const timer = setTimeout(() => {
        signal?.removeEventListener('abort', abort);
        resolve();
      }, ms);
      if (signal?.aborted) abort();
      else signal?.addEventListener('abort', abort, { once: true });
    });
  }

  setCallbacks(
    onSendMessage: SendBlockedMessage,
    onBlockUser: (contactId: string) => unknown,
    onUnblockUser: (contactId: string) => unknown,
  ): void {
    this.onSendMessage = onSendMessage;
    this.onBlockUser = onBlockUser;
    this.onUnblockUser = onUnblockUser;
  }

  saveFlow(contactId: string, attempts: number, startedAt: number, maxAttempts: number): void {
    const record: BlockedFlowRecord = { attempts, startedAt, maxAttempts };
    SyncStorage.note(this.getStorageKey(contactId), JSON.stringify(record));
  }

  loadFlow(contactId: string): BlockedFlowRecord | null {
    return readStoredJson<BlockedFlowRecord | null>(this.getStorageKey(contactId), null);
  }

  clearFlow(contactId: string): void {
    SyncStorage.removeItem(this.getStorageKey(contactId));
  }

  getAllActiveFlowIds(): string[] {
    return [...this.flows.keys()];
  }

  isFlowActive(contactId: string): boolean {
    return this.flows.has(contactId);
  }

  private getStorageKey(contactId: string): string {
    return RECORD_PREFIX + contactId;
  }

  /** A message that fails counts as sent. */
  private async sendNext(contact: BlockedContact, flow: BlockedFlow): Promise<void> {
    await this.onSendMessage?.(contact, BlockedMessageType.AWARE);
    flow.attempts += 1;
    if (this.flows.get(contact.id) !== flow) return;
    this.saveFlow(contact.id, flow.attempts, flow.startedAt, flow.maxAttempts);
  }

  /** Lets a role think. Whether it still has somebody to write to is the answer. */
  private async reactAfter(range: Range): Promise<boolean> {
    const session = getSessionSignal();
    await this.delay(this.rand(range));
    return !session.aborted;
  }
}

export const blockedMessageManager = new BlockedMessageManager();

/**
 * Ends what blocked roles go on writing, in one chat or, at the end of a session, in all of them.
 * The next user's roles may bear the same ids, so that what earlier runs of the app noted goes too.
 */
export function cancelBlockedFlows(contactId?: string): void {
  if (contactId !== undefined) {
    blockedMessageManager.cancelFlow(contactId);
    return;
  }
  blockedMessageManager.cancelAllFlows();
  SyncStorage.getAllKeys()
    .filter((key) => key.startsWith(RECORD_PREFIX))
    .forEach(SyncStorage.removeItem);
}
