import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import type { CommunityPost } from '../api';
import { communityPostContent } from './communityPostContent';

type CommunityPageName =
  | 'COMMUNITY'
  | 'COMMUNITY_TAB_ME'
  | 'COMMUNITY_ROLE_PROFILE'
  | 'COMMUNITY_POST_DETAIL'
  | 'COMMUNITY_CREATE_POST'
  | 'COMMUNITY_SETTINGS';

/**
 * Reports each view of a community screen to analytics. Returns the properties that all other
 * events of the screen must contain.
 */
export function useCommunityTracking(
  pageName: CommunityPageName,
  contact?: Pick<Contact, 'id' | 'name'>,
  post?: Pick<CommunityPost, 'id' | 'author'>,
) {
  // A new name changes `tracking`, and the effect below then reports another page view. This is
  // rare while the screen is visible, because users can rename roles only on other screens.
  const { id, name: title } = contact ?? {};
  const tracking = useMemo(
    () => ({
      page_info: { id, title, type: 'ROLE' },
      event_info: { current_page_name: pageName },
    }),
    [id, title, pageName],
  );

  // Each like replaces the post object. If the effect below depended on this object, each like
  // would report another page view.
  const content = post && communityPostContent(post);
  const { id: postId, type } = content ?? {};
  // Whether all ids for the page view are loaded: the role's id and, on the screen of a single
  // post, the post's id.
  const isKnown = !!id && (pageName !== 'COMMUNITY_POST_DETAIL' || !!postId);
  useFocusEffect(
    useCallback(() => {
      if (!isKnown) return undefined;
      return sensorTrack.enterPage(`/${pageName.toLowerCase()}`, tracking.page_info, {
        ...tracking,
        content_info: postId ? { id: postId, type } : undefined,
      });
    }, [isKnown, pageName, tracking, postId, type]),
  );
  return tracking;
}

export type CommunityTracking = ReturnType<typeof useCommunityTracking>;
