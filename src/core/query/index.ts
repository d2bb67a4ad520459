import {
  onlineManager,
  QueryClient,
  type DefaultError,
  type FetchQueryOptions,
  type QueryKey,
} from '@tanstack/react-query';
import { toFields } from '../app/json';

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

/** By the code that the API client gives to a request without an answer in time. */
const isTimeUp = (failure: unknown): boolean => toFields(failure).code === 'ECONNABORTED';

class AppQueryClient extends QueryClient {
  /** Who reads something once, such as the balance before a payment, hears of a failure at once. */
  override fetchQuery<
    Answer,
    Failure = DefaultError,
    Data = Answer,
    Key extends QueryKey = QueryKey,
    Page = never,
  >(options: FetchQueryOptions<Answer, Failure, Data, Key, Page>): Promise<Data> {
    return super.fetchQuery({ retry: false, ...options });
  }
}

/**
 * The one cache of server data. Without a network a read fails at once, so that a screen has one kind
 * of failure to tell of, and nothing waits unseen. It is done again when the network is back.
 */
export const queryClient = new AppQueryClient({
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
