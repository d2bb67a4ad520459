import { onlineManager, QueryClient } from '@tanstack/react-query';

export { followNetwork, useIsOnline } from './network';

/** First element of every cached query's key; parameters follow it. */
export const queryKeys = {
  officialChat: 'officialChat',
  assets: 'assets',
  iosAuditVersion: 'iosAuditVersion',
  androidAuditVersion: 'androidAuditVersion',
  voices: 'voices',
  clonedVoices: 'clonedVoices',
  remoteStickers: 'remoteStickers',
  customStickers: 'customStickers',
  corvelConfig: 'corvelConfig',
  voiceStats: 'voiceStats',
  userContacts: 'userContacts',
  chatMemories: 'chatMemories',
  minBalanceForVoice: 'minBalanceForVoice',
  stickerStats: 'stickerStats',
  discoverRoles: 'discoverRoles',
  templateRoleDetail: 'templateRoleDetail',
  templateRoleFilterTags: 'templateRoleFilterTags',
  topicList: 'topicList',
  topicFilterTags: 'topicFilterTags',
  profile: 'profile',
  uploadedFiles: 'uploadedFiles',
  redPacketActivity: 'redPacketActivity',
  routingModals: 'routingModals',
  storeProducts: 'storeProducts',
  storeItems: 'storeItems',
  chatDetails: 'chatDetails',
  chatStyle: 'chatStyle',
  groupConversations: 'groupConversations',
  favorites: 'favorites',
  giftList: 'giftList',
  creatorMe: 'creatorMe',
  creatorRoles: 'creatorRoles',
  creatorMyBots: 'creatorMyBots',
  creatorPublicProfile: 'creatorPublicProfile',
  creatorPublicBots: 'creatorPublicBots',
  creatorRoleDetail: 'creatorRoleDetail',
  botDetail: 'botDetail',
  communitySpaces: 'communitySpaces',
  limitedCheckin: 'limitedCheckin',
} as const;

const MAX_RETRIES = 3;

/** Its code, as the API client gives it. */
const isTimeUp = (failure: unknown): boolean =>
  (Object(failure) as { code?: unknown }).code === 'ECONNABORTED';

/**
 * The one cache of server data. Without a network a read fails at once, so that a screen has one kind
 * of failure to tell of, and nothing waits unseen. It is done again when the network is back.
 */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      networkMode: 'always',
      refetchOnReconnect: true,
      // Whoever has waited for a minute may choose whether to wait for another one.
      retry: (failures, failure) => failures < MAX_RETRIES && !isTimeUp(failure),
      // Further tries bring nothing without a network, so nobody waits for them.
      retryDelay: (failures) => (onlineManager.isOnline() ? 1000 * 2 ** failures : 0),
    },
  },
});

const fetchQuery = queryClient.fetchQuery.bind(queryClient);
// Who reads something once, such as the balance before a payment, hears of a failure at once.
queryClient.fetchQuery = (options) => fetchQuery({ retry: false, ...options });
