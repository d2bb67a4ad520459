import { QueryClientProvider } from '@tanstack/react-query';
import { act } from '@testing-library/react-native';
import { AxiosError, type AxiosResponse } from 'axios';
import type { ReactNode } from 'react';
import { AppState } from 'react-native';
import { apiClient } from '@/core/api';
import { queryClient } from '@/core/query';
import { atomStore, contactsAtom, resetAll, setActiveCommunityRoleId } from '@/core/state';
import type { Contact } from '@/model';
import type { ServerCommunityPost } from '../api';
import { CommunityJobWatcher } from '../jobs/CommunityJobWatcher';

export const createServerError = (status: number, data: object = {}) =>
  new AxiosError('', '', undefined, undefined, { status, data } as AxiosResponse);

export const createNetworkError = () => new AxiosError('Network Error', AxiosError.ERR_NETWORK);

export const createMockServerPost = (id: string, changes: Partial<ServerCommunityPost> = {}) => ({
  id,
  author: { identity: { type: 'NPC', id: 'june' }, nickname: 'June', avatar: null },
  text: `Post ${id}`,
  createdAt: '2026-03-01T08:00:00.000Z',
  likeCount: 3,
  commentCount: 0,
  displayCommentCount: 4,
  likedByMe: false,
  favoritedByMe: false,
  ...changes,
});

type RequestHandler = (body: unknown, query: Record<string, unknown>) => unknown;

/**
 * Mocks the server with one community. To change the response to a request, replace its function in
 * the returned `responses`, such as `responses['GET /posts']`.
 */
export function mockCommunityServer() {
  const community = {
    status: 'IDLE',
    settings: { autoRefreshBotPosts: true, autoRefreshNpcPosts: true },
    generationPricing: { postsFree: { canUseFreeNow: false } },
  };
  const state = { community, posts: [createMockServerPost('1')] };
  const requests: string[] = [];
  const responses: Record<string, RequestHandler> = {
    'GET ': () => ({ ...state.community }),
    'GET /posts': () => ({ items: state.posts, hasMore: false, nextCursor: null }),
    'POST /posts/generate': () => {
      state.community.status = 'GENERATING';
    },
  };
  const createMethodMock = (method: string) =>
    jest.fn(async (path: string, content?: unknown) => {
      const call = `${method} ${path.replace('/v1/ai-community/b1', '')}`;
      requests.push(call);
      await new Promise(process.nextTick);
      return responses[call]?.(content, (content ?? {}) as Record<string, unknown>) ?? {};
    });
  for (const method of ['get', 'post', 'put', 'patch', 'delete'] as const) {
    jest
      .spyOn(apiClient, method)
      .mockImplementation(createMethodMock(method.toUpperCase()) as never);
  }
  return {
    state,
    requests,
    responses,
    count: (call: string) => requests.filter((request) => request === call).length,
  };
}

/** Waits 30 ms. This is enough for the mocked responses to arrive and be rendered. */
export const waitForResponses = () => act(() => new Promise((resolve) => setTimeout(resolve, 30)));

let notifyAppState: (state: string) => void = () => undefined;

/** Triggers the next poll immediately, by returning the app to the foreground. */
export async function pollCommunityJobsOnce(): Promise<void> {
  // Wait until the previous poll has ended, because the app skips new polls until then.
  await waitForResponses();
  await act(async () => notifyAppState('active'));
  await waitForResponses();
}

export function resetTestApp(): void {
  resetAll();
  queryClient.clear();
  Object.assign(AppState, { currentState: 'active' });
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
    notifyAppState = listener as typeof notifyAppState;
    return { remove: () => undefined } as never;
  });
  atomStore.set(contactsAtom, [
    { id: 'r1', serverId: 'b1', name: 'Noa' },
    { id: 'r2', name: 'Kit' },
  ] as Contact[]);
  setActiveCommunityRoleId('r1');
}

export const CommunityTestWrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <CommunityJobWatcher />
    {children}
  </QueryClientProvider>
);
