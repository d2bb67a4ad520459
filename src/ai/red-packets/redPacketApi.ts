import { apiClient, getServerError, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import type { RedPacketMessageContent } from '@/model';

/**
 * Roles send "random" red packets (gifts of money) by chance. Each user receives a "fixed" red
 * packet once during a campaign.
 */
export type RedPacketKind = RedPacketMessageContent['redPacketType'];

/** A campaign in which roles send red packets (gifts of money). */
export interface RedPacketCampaign {
  id: string;
  type: RedPacketKind;
}

/**
 * A red packet (a gift of money) as the server returns it. `type` is the kind of red packet, not
 * the type of a message.
 */
export type CreatedRedPacket = Omit<RedPacketMessageContent, 'type' | 'redPacketType'> & {
  type?: RedPacketKind;
};

interface RedPacketRequest {
  /** The id of the campaign, despite the server's name for this field. */
  redPacketId: string;
  /** The id of the role that sends the red packet. */
  senderId: string;
  senderName: string;
  /** Undefined for "fixed" red packets, because the server issues only one to each user. */
  idempotencyKey: string | undefined;
}

/** Hides the toasts for refused red packets, because the callers handle this case. */
const NO_TOAST_IF_REFUSED = { hideErrorStatuses: [400, 429] };

const CAMPAIGN_NOT_FOUND_CODE = 2601;
const LIMIT_REACHED_CODES = [2603, 2604];

/**
 * Fetches the running campaigns for red packets (gifts of money). Shows no error, since chats also
 * work without red packets.
 */
export async function getRedPacketConfig(): Promise<RedPacketCampaign[]> {
  const { items } = await apiClient.get<{ items?: RedPacketCampaign[] }>(
    '/v1/campaign/redPacket/configs',
    undefined,
    WITHOUT_ERROR_TOASTS,
  );
  return items ?? [];
}

export type RedPacketCreationOutcome =
  | { kind: 'issued'; packet: CreatedRedPacket }
  /** The user has received the maximum number of red packets. */
  | { kind: 'limitReached' }
  /** The campaign has ended. */
  | { kind: 'campaignNotFound' }
  /** Any other failure. The API client may already have shown an error toast. */
  | { kind: 'failed' };

/** Requests a red packet (a gift of money) from a campaign. Never rejects. */
export async function issueRedPacket(request: RedPacketRequest): Promise<RedPacketCreationOutcome> {
  try {
    const packet = await apiClient.post<CreatedRedPacket | undefined>(
      '/v1/campaign/redPacket/issue',
      request,
      { ...NO_TOAST_IF_REFUSED, isRepeatable: request.idempotencyKey !== undefined },
    );
    return packet ? { kind: 'issued', packet } : { kind: 'failed' };
  } catch (error) {
    const { status, code = 0 } = getServerError(error);
    if (status === 429 && LIMIT_REACHED_CODES.includes(code)) return { kind: 'limitReached' };
    if (status === 400 && code === CAMPAIGN_NOT_FOUND_CODE) return { kind: 'campaignNotFound' };
    logger.warning('The server has issued no red packet:', { status, code });
    return { kind: 'failed' };
  }
}

/**
 * Opens a red packet (a gift of money) for the user. Rejects with the server's reason if that is
 * not possible.
 */
export const claimRedPacket = ({ recordId }: { recordId: string }) =>
  apiClient.post<{ claimedAt?: string }>(
    '/v1/campaign/redPacket/claim',
    { recordId },
    NO_TOAST_IF_REFUSED,
  );
