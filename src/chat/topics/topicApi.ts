import { settings } from '@/platform/settings';
import { getDataProxyList } from './dataProxyApi';

/** A ready-made message that starts a conversation. */
export interface TopicItem {
  id: number | string;
  content: string;
  /** The app only shows topics with the status "ACTIVE". */
  status: string;
  tags?: string[];
}

/** Fetches a page of the topics, by default the first one. */
export const getTopicList = (params: { page?: number; pageSize?: number } = {}) =>
  getDataProxyList<TopicItem>({
    tableId: settings.topicTableId,
    viewId: settings.topicViewId,
    page: 1,
    pageSize: 50,
    ...params,
  });
