import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { OwnRoleDetail } from './OwnRoleDetail';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  useFocusEffect: jest.fn(),
  useIsFocused: () => true,
  useLocalSearchParams: () => ({ id: 'noa' }),
}));
// Mock the provider, because the real one needs a navigator, which is missing in this test.
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));

beforeEach(() => {
  queryClient.clear();
  jest.clearAllMocks();
});
afterAll(() => queryClient.clear());

const NOA: Contact = {
  id: 'noa',
  serverId: 'bot',
  name: 'Noa',
  creationMode: 'professional',
  settingVersion: '1',
  aiPersona: 'Old',
};

async function open(role: Partial<Contact>, response: { status?: number; body?: object }) {
  setContacts(() => [{ ...NOA, ...role }]);
  mockApi({ 'GET /v1/bot/bot': () => response });
  render(
    <QueryClientProvider client={queryClient}>
      <OwnRoleDetail />
    </QueryClientProvider>,
  );
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  // Wait once more, because React Query notifies components only in the next task of the event
  // loop.
  await act(() => new Promise<void>((resolve) => setTimeout(resolve)));
}
const button = (name: string) => screen.queryByRole('button', { name });

it.each([
  ['in its first review', { reviewStatus: 'INITIAL_REVIEW_PENDING' }, false, false],
  ['in review, but editable', { reviewStatus: 'UPDATE_REVIEW_PENDING', canEdit: true }, true, true],
  ['accepted, but not editable', { reviewStatus: 'ACTIVE', canEdit: false }, false, true],
])(
  'edit and share buttons of a role that is %s on the server',
  async (_, serverFields, canEdit, canShare) => {
    await open(
      { reviewStatus: 'ACTIVE', canEdit: !canEdit },
      { body: { id: 'bot', ...serverFields } },
    );
    expect(!!button('Share')).toBe(canShare);
    fireEvent.press(button('Edit')!);
    expect(router.push).toHaveBeenCalledTimes(canEdit ? 1 : 0);
    expect(toast.error).toHaveBeenCalledTimes(canEdit ? 0 : 1);
  },
);

it('updates the images from the server, but neither the texts nor their version', async () => {
  const images = ['https://x/1.jpg', 'https://x/2.jpg'];
  const body = {
    id: 'bot',
    avatar: 'https://x/a.jpg',
    backgroundImages: images,
    settingVersion: '2',
  };
  await open({ memories: 'kept' }, { body: { ...body, persona: 'New' } });
  expect(getContacts()[0]).toMatchObject({
    ...{ id: 'noa', serverId: 'bot', memories: 'kept' },
    ...{ avatar: 'https://x/a.jpg', backgrounds: images },
    ...{ aiPersona: 'Old', settingVersion: '1' },
  });
  const before = getContacts();
  await act(() => queryClient.invalidateQueries({ queryKey: [queryKeys.botDetail] }));
  expect(getContacts()).toBe(before);
});

it('a role that was deleted on the server can be neither edited nor shared', async () => {
  await open({}, { status: 404, body: { code: 1009 } });
  await waitFor(() => expect(button('Edit')).toBeNull());
  expect(getContacts()[0]?.sourceDeleted).toBe(true);
  expect(button('Share')).toBeNull();
});

it('a failed request keeps the state from an earlier request', async () => {
  const queryKey = [queryKeys.botDetail, 'bot'];
  const state = { reviewStatus: 'INITIAL_REVIEW_PENDING' } as const;
  queryClient.setQueryData(queryKey, state, { updatedAt: 1 });
  await open({ reviewStatus: 'ACTIVE' }, { status: 503 });
  expect(queryClient.getQueryData(queryKey)).toEqual(state);
  expect(button('Share')).toBeNull();
});
