/*
 * Checks group avatars from the visible tiles to the avatar that ends up in the store and on the
 * server. The server calls, the image cache and the capture are mocked, while the components and
 * the store are real. Images do not load by themselves here, so the tests fire `load` and `error`
 * by hand: on Expo's `Image` for visible avatars, and on React Native's `Image` (`CapturedImage`)
 * for those drawn off-screen. Drawing needs a mounted off-screen renderer, which is why the second
 * group of tests renders `Editor` before each test.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { AppState, Image as CapturedImage } from 'react-native';
import { queryClient, queryKeys } from '@/core/query';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import { atomStore, getGroupById, getGroups, groupsAtom } from '@/core/state';
import type { ChatGroup, GroupMember } from '@/model';
import type { MetadataFreeImageUri } from '@/platform/images';
import { getCachedImageUri } from '@/platform/image-cache';
import { captureViewAsJpeg } from '@/platform/view-capture';
import { changeGroupOptimistically } from '../records/changeGroupOptimistically';
import { updateGroupAvatar } from '../records/groupApi';
import { updateGroup } from '../records/updateGroup';
import { GroupAvatar } from './GroupAvatar';
import { GroupAvatarCreator } from './GroupAvatarCreator';
import { GroupAvatarGrid } from './GroupAvatarGrid';
import { redrawGroupAvatar } from './redrawGroupAvatar';
import { useGroupAvatarAudit } from './useGroupAvatarAudit';
import { useGroupAvatarRefresh } from './useGroupAvatarRefresh';

// A plain function, not a `jest.fn()`, so `jest.resetAllMocks()` below does not remove the
// profile.
jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: { avatar: 'http://me' } }) }));
jest.mock('@/core/uploads', () => ({ checkImage: jest.fn() }));
jest.mock('@/platform/view-capture', () => ({ captureViewAsJpeg: jest.fn() }));
jest.mock('@/platform/image-cache', () => ({ getCachedImageUri: jest.fn() }));
jest.mock('../records/groupApi', () => ({ updateGroupAvatar: jest.fn() }));

const member = (roleId: string): GroupMember => ({
  roleId,
  name: roleId,
  avatar: `http://${roleId}`,
});

const group = (id: string, roles: string, fields: Partial<ChatGroup> = {}): ChatGroup => ({
  id,
  cid: `c-${id}`,
  name: id,
  members: Array.from(roles, member),
  createdAt: 1,
  updatedAt: 1,
  ...fields,
});

/**
 * Finds only Expo's images, which pass `source` on unchanged. Off-screen images use another
 * component and are not in this list.
 */
const getImageSources = () => screen.UNSAFE_getAllByType(Image).map((image) => image.props.source);

describe('a group shows', () => {
  const Picture = ({ group }: { group: ChatGroup }) => (
    <QueryClientProvider client={queryClient}>
      <GroupAvatar group={group} />
    </QueryClientProvider>
  );
  const profile = { avatar: 'http://me' };
  beforeAll(() => {
    // `GroupAvatar` reads the profile with a disabled query that has no `queryFn` of its own. The
    // avatar therefore comes from the data set on the next line.
    queryClient.setQueryDefaults([queryKeys.profile], { queryFn: () => profile });
    queryClient.setQueryData([queryKeys.profile], profile);
  });
  afterAll(() => queryClient.clear());

  // The user comes after the members, and the grid has room for four. With five members there are
  // six items, so the fifth member and the user are left out.
  test.each([
    ['one', 'a', ['http://a', 'http://me']],
    ['three', 'abc', ['http://a', 'http://b', 'http://c', 'http://me']],
    ['five', 'abcde', ['http://a', 'http://b', 'http://c', 'http://d']],
  ])('up to four avatars of its members and the user: %s', (_, roles, pictures) => {
    render(<Picture group={group('g', roles)} />);
    expect(getImageSources()).toEqual(pictures);
  });

  test("the app's icon instead of an avatar that does not load or was refused", () => {
    const { rerender } = render(<Picture group={group('g', 'a')} />);
    fireEvent(screen.UNSAFE_getAllByType(Image)[0]!, 'error');
    const [icon, me] = getImageSources();
    expect(icon).not.toBe('http://a');
    expect(me).toBe('http://me');
    // The group has an image of its own as well, which proves that the refusal is checked first.
    const refused = { avatar: 'http://own', avatarAuditRejected: true };
    rerender(<Picture group={group('g', 'a', refused)} />);
    expect(getImageSources()).toEqual([icon]);
  });
});

test('an avatar that loads after the icon has replaced it is reported only once', () => {
  const onTileLoadEnd = jest.fn();
  // Must come before the error, so that the retry is scheduled on the fake clock.
  jest.useFakeTimers();
  render(
    <GroupAvatarGrid items={[{ id: 'a', avatar: 'http://a' }]} onTileLoadEnd={onTileLoadEnd} />,
  );
  const getImage = () => screen.UNSAFE_getByType(Image);
  fireEvent(getImage(), 'error');
  // This load belongs to the icon, and is the one that gets reported.
  fireEvent(getImage(), 'load');
  act(() => jest.advanceTimersByTime(5000));
  jest.useRealTimers();
  expect(getImage().props.source).toBe('http://a');
  // The retry remounts the image through its key, but not the tile around it. The tile still knows
  // that it has reported a load, and ignores this one.
  fireEvent(getImage(), 'load');
  expect(onTileLoadEnd).toHaveBeenCalledTimes(1);
});

describe("a role's new avatar", () => {
  let refresh: ReturnType<typeof useGroupAvatarRefresh>;
  let auditGroupAvatar: ReturnType<typeof useGroupAvatarAudit>['auditGroupAvatar'];
  // Hands the results of the hooks to the tests, which call them outside a component.
  function Editor() {
    ({ auditGroupAvatar } = useGroupAvatarAudit());
    refresh = useGroupAvatarRefresh();
    return <refresh.GroupAvatarAuditComponent />;
  }

  const role = { id: 'a', name: 'Ada', avatar: 'http://new' };
  const ada = { roleId: 'a', name: 'Ada', avatar: 'http://new' };

  /** Runs `work`, and fires the load events of the images that `work` renders off-screen. */
  async function loadImagesDuring(work: () => Promise<unknown>): Promise<void> {
    // `work` cannot simply be awaited, because it waits for the load events that the loop below
    // fires. The loop ends only when `work` fulfils, so `work` must not reject.
    let isOver = false;
    await act(async () => {
      void work().then(() => (isOver = true));
    });
    while (!isOver) {
      // Searched again in each round, because grids come and go while `work` runs. An image may
      // get several load events, but its tile counts only the first.
      const images = screen.UNSAFE_queryAllByType(CapturedImage);
      await act(async () => images.forEach((image) => fireEvent(image, 'load')));
    }
  }

  const changeAvatar = () => loadImagesDuring(() => refresh.refreshGroupAvatarsForContact(role));

  beforeEach(() => {
    // Also removes the mocks' implementations, so it has to run before the defaults below are set.
    jest.resetAllMocks();
    jest.spyOn(console, 'warn').mockImplementation();
    jest.spyOn(AppState, 'addEventListener').mockReturnValue({ remove: () => undefined } as never);
    jest.mocked(captureViewAsJpeg).mockResolvedValue('file://new.jpg' as MetadataFreeImageUri);
    // Returning the address itself means that the image is not cached.
    jest.mocked(getCachedImageUri).mockImplementation(async (address) => address);
    render(<Editor />);
  });

  test('a missing group avatar is created from cached files when the group is open', async () => {
    jest.mocked(checkImage).mockResolvedValue({ success: true, imageUrl: 'http://made' } as never);
    jest
      .mocked(getCachedImageUri)
      .mockImplementation(async (address) => address.replace('http', 'file'));
    const groupWithoutAvatar = group('g', 'a');
    atomStore.set(groupsAtom, [groupWithoutAvatar]);
    jest.useFakeTimers();
    // From here on, `screen` refers to this render and no longer to `Editor`.
    render(<GroupAvatarCreator group={groupWithoutAvatar} />);
    // The asynchronous variant also lets promises settle between timers, which the cache lookup
    // needs before any image appears.
    await act(() => jest.advanceTimersByTimeAsync(5000));
    jest.useRealTimers();
    const draw = () => screen.UNSAFE_getAllByType(CapturedImage);
    const read = () => draw().map(({ props }) => props.source.uri);
    expect(read()).toEqual(['file://a', 'file://me']);
    // The cached file of the first avatar is gone. The avatar must then be loaded from its URL.
    fireEvent(draw()[0]!, 'error');
    expect(read()).toEqual(['http://a', 'file://me']);
    // The avatar's URL fails, too, so the app's icon replaces the avatar. The icon has no URL.
    fireEvent(draw()[0]!, 'error');
    expect(read()).toEqual([undefined, 'file://me']);
    await act(async () => draw().forEach((image) => fireEvent(image, 'load')));
    await waitFor(() => expect(getGroupById('g')?.avatar).toBe('http://made'));
  });

  test('updates all groups of the role, even if the server fails for one of them', async () => {
    const approved = { success: true, imageUrl: 'http://made' } as ImageCheckResult;
    jest.mocked(checkImage).mockResolvedValue(approved);
    // Only the first request fails, which is the one for group g. Its new avatar is still expected
    // in the store, and h must still be sent.
    jest.mocked(updateGroupAvatar).mockRejectedValueOnce(new Error('Down'));
    const others = group('others', 'bc');
    const dismissed = group('dismissed', 'a', { deleted: true });
    const refused = { avatarAuditRejected: true };
    const chosen = { avatar: 'http://picked' };
    const groups = [group('g', 'ab', chosen), others, dismissed, group('h', 'ca', refused)];
    atomStore.set(groupsAtom, groups);
    await changeAvatar();

    const made = { avatar: 'http://made', avatarAuditRejected: false };
    // The dismissed group gets the role's new data but no request for an avatar. For h, the new
    // avatar also lifts the earlier refusal.
    expect(getGroups()).toMatchObject([
      { ...made, members: [ada, member('b')] },
      others,
      { members: [ada] },
      { ...made, members: [member('c'), ada] },
    ]);
    expect(jest.mocked(updateGroupAvatar).mock.calls).toEqual([
      ['c-g', 'http://made'],
      ['c-h', 'http://made'],
    ]);
  });

  test('two avatars that are created at the same time do not disturb each other', async () => {
    jest.mocked(checkImage).mockResolvedValue({ success: true, imageUrl: 'http://made' } as never);
    atomStore.set(groupsAtom, [group('g', 'a'), group('h', 'b')]);
    // Both start before any image has loaded. If the second grid replaced the first instead of
    // waiting for it, the first would not finish loading.
    await loadImagesDuring(() =>
      Promise.all(['g', 'h'].map((id) => redrawGroupAvatar(id, 'http://me'))),
    );
    expect(getGroups().map(({ avatar }) => avatar)).toEqual(['http://made', 'http://made']);
  });

  // The columns are the change made during the content check, the avatar stored in the end, and
  // the number of checks. Only changed members lead to a second drawing.
  test.each<[string, Partial<ChatGroup>, string | undefined, number]>([
    ['the user has chosen an image', { avatar: 'http://picked' }, 'http://picked', 1],
    ['the members have changed', { members: [member('b')] }, 'http://made', 2],
    ['the user has deleted the group', { deleted: true }, undefined, 1],
  ])('an outdated avatar is not stored: %s', async (_, changes, avatar, drawingCount) => {
    jest.mocked(checkImage).mockImplementation(async () => {
      // Runs after the avatar was drawn but before its result is known. In the second drawing it
      // sets the same members again, so that result is up to date.
      updateGroup('g', changes);
      return { success: true, imageUrl: 'http://made' } as ImageCheckResult;
    });
    atomStore.set(groupsAtom, [group('g', 'a')]);
    await loadImagesDuring(() => redrawGroupAvatar('g', 'http://me'));
    expect(getGroupById('g')?.avatar).toBe(avatar);
    expect(checkImage).toHaveBeenCalledTimes(drawingCount);
  });

  test('an image that the user chooses while the new avatar is being sent is kept', async () => {
    jest.mocked(checkImage).mockResolvedValue({ success: true, imageUrl: 'http://made' } as never);
    let avatarOnServer: string | undefined;
    jest.mocked(updateGroupAvatar).mockImplementationOnce(async (_, avatar) => {
      // Not awaited, because this change may have to wait until the surrounding request is over.
      void changeGroupOptimistically('g', { avatar: 'http://picked' }, async () => {
        avatarOnServer = 'http://picked';
      });
      await new Promise((resolve) => setTimeout(resolve, 10));
      avatarOnServer = avatar;
    });
    atomStore.set(groupsAtom, [group('g', 'a')]);
    await loadImagesDuring(() => redrawGroupAvatar('g', 'http://me'));
    await waitFor(() => expect(avatarOnServer).toBe('http://picked'));
    expect(getGroupById('g')?.avatar).toBe('http://picked');
  });

  // A refusal removes the chosen image and sets the flag, whereas a failed check leaves both
  // fields as they were.
  test.each([
    ['refuses the new group avatar', { success: false } as ImageCheckResult, undefined, true],
    ['cannot be reached', new Error('Down'), 'http://picked', undefined],
  ])('when the content review %s', async (_, answer, avatar, avatarAuditRejected) => {
    jest.mocked(checkImage).mockImplementation(async () => {
      if (answer instanceof Error) throw answer;
      return answer;
    });
    atomStore.set(groupsAtom, [group('g', 'a', { avatar: 'http://picked' })]);
    await changeAvatar();
    const now = getGroupById('g')!;
    // The role's new data is stored whatever the outcome of the check.
    expect(now.members).toEqual([ada]);
    expect([now.avatar, now.avatarAuditRejected]).toEqual([avatar, avatarAuditRejected]);
    expect(updateGroupAvatar).not.toHaveBeenCalled();

    // `auditGroupAvatar` returns the same result for a failure and a refusal.
    await loadImagesDuring(async () => {
      const created = await auditGroupAvatar([{ id: 'a', avatar: 'http://a' }]);
      expect(created).toEqual({ avatarAuditRejected: true });
    });
  });
});
