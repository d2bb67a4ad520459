import { queryKeys } from '@/core/query';
import { getMyCreatorBots } from '@/roles/creators';
import { useCreatorBotPages } from './useCreatorBotPages';

const MINUTE = 60_000;

/** The roles of the signed-in creator, including hidden ones. */
export const useMyCreatorBots = ({ enabled = true }: { enabled?: boolean } = {}) =>
  useCreatorBotPages({
    name: queryKeys.creatorMyBots,
    read: getMyCreatorBots,
    enabled,
    staleTime: 5 * MINUTE,
    gcTime: 30 * MINUTE,
  });
