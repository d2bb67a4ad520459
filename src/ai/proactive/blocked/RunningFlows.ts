import { createChildAbortController, getSessionSignal } from '@/core/events';
import { MAX_ATTEMPTS, type BlockedFlow } from './blockedFlow';
import { rand } from './randomDelays';
import { clearFlow, loadFlow } from './storedFlowProgress';

/**
 * The "flows" in progress: the series of messages that blocked roles write. Each role has at most
 * one flow.
 */
export class RunningFlows {
  private readonly flows = new Map<string, BlockedFlow>();

  get roleIds(): string[] {
    return [...this.flows.keys()];
  }

  has(roleId: string): boolean {
    return this.flows.has(roleId);
  }

  /**
   * Calls `sendMessages` with a new flow, and ends the flow afterwards. Does nothing if the role
   * already has a flow.
   */
  async run(roleId: string, sendMessages: (flow: BlockedFlow) => Promise<void>): Promise<void> {
    if (this.has(roleId)) return;
    const flow = createFlow(roleId);
    this.flows.set(roleId, flow);
    try {
      await sendMessages(flow);
    } finally {
      // If this flow was cancelled, the role may already have a new flow, which must continue.
      if (this.flows.get(roleId) === flow) this.end(roleId);
    }
  }

  /** Ends the role's flow, if there is one, and deletes its stored progress. */
  end(roleId: string): void {
    const flow = this.flows.get(roleId);
    if (!flow) return;
    this.flows.delete(roleId);
    clearFlow(roleId);
    flow.controller.abort();
  }
}

/** If the app was closed during the role's last flow, the new flow continues from there. */
function createFlow(roleId: string): BlockedFlow {
  const progress = loadFlow(roleId);
  return {
    controller: createChildAbortController(getSessionSignal()),
    attempts: progress?.attempts ?? 0,
    startedAt: progress?.startedAt ?? Date.now(),
    maxAttempts: progress?.maxAttempts || rand(MAX_ATTEMPTS),
  };
}
