import { apiClient, QUIETLY, readFailure } from '@/core/api';
import type { RedPacketAction } from '@/model';

/** "random" packets come by chance, and each "fixed" one comes once for everybody. */
export type RedPacketKind = RedPacketAction['redPacketType'];

/** A campaign in which roles give red packets away. */
export interface RedPacketActivity {
  id: string;
  type: RedPacketKind;
}

/** A packet as the server records it, in which the type is the packet's own. */
export type IssuedRedPacket = Omit<RedPacketAction, 'type' | 'redPacketType'> & {
  type?: RedPacketKind;
};

interface RedPacketRequest {
  redPacketId: string;
  /** The role that gives the packet. */
  senderId: string;
  senderName: string;
  /** Asked with the same key once more, because the app died, the server gives the same packet. */
  idempotencyKey?: string;
}

const ACTIVITY_GONE = 2601;
const LIMITS_REACHED = [2603, 2604];

/** The running activities. A chat goes on without them, so the user hears of no failure. */
export async function getRedPacketConfig(): Promise<RedPacketActivity[]> {
  const { items } = await apiClient.get<{ items?: RedPacketActivity[] }>(
    '/v1/campaign/redPacket/configs',
    undefined,
    QUIETLY,
  );
  return items ?? [];
}

/** Asks for one packet. A refusal says why; every other failure gives nothing. */
export async function issueRedPacket(
  request: RedPacketRequest,
): Promise<IssuedRedPacket | 'limit_reached' | 'activity_not_found' | undefined> {
  try {
    const issued = await apiClient.post<IssuedRedPacket | undefined>(
      '/v1/campaign/redPacket/issue',
      request,
      { hideError: true, isRepeatable: Boolean(request.idempotencyKey) },
    );
    return issued || undefined;
  } catch (error) {
    const { status, code = 0 } = readFailure(error);
    if (status === 429 && LIMITS_REACHED.includes(code)) return 'limit_reached';
    if (status === 400 && code === ACTIVITY_GONE) return 'activity_not_found';
    return undefined;
  }
}

/** Opens a packet for the user. What the server says against it reaches the caller. */
export const claimRedPacket = ({ recordId }: { recordId: string }) =>
  apiClient.post<{ claimedAt?: string }>(
    '/v1/campaign/redPacket/claim',
    { recordId },
    { hideError: true },
  );
