import { act, renderHook } from '@testing-library/react-native';
import { pickAndSaveImage } from '@/core/moderation';
import { atomStore, getGroupById, groupsAtom } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { testGroup } from '../records/testing';
import { useChangeGroupAvatar } from './useChangeGroupAvatar';

jest.mock('@/ui/kit', () => ({ useLeaveGuard: jest.fn() }));
jest.mock('@/core/moderation', () => ({
  pickAndSaveImage: jest.fn(),
  useAudit: () => ({ isAuditAndroid: false }),
}));

test.each([
  ['saved', 200, []],
  ['refused', 503, ['[group] update group avatar failed']],
])(
  'when an avatar is %s, the upload of the next image still shows its progress',
  async (_, status, logs) => {
    expectLogs(...logs);
    atomStore.set(groupsAtom, [testGroup]);
    let respond = (): void => undefined;
    const responded = new Promise<void>((resolve) => (respond = resolve));
    mockApi({
      'PUT /v1/chat/conversations/manage/info': async () => {
        await responded;
        return { status };
      },
    });
    jest
      .mocked(pickAndSaveImage)
      .mockImplementationOnce(async ({ save }) => void save('first.jpg'));
    const { result } = renderHook(() => useChangeGroupAvatar('local'));
    await act(() => result.current());
    expect(getGroupById('local')?.avatar).toBe('first.jpg');

    jest.mocked(pickAndSaveImage).mockReturnValueOnce(new Promise(() => undefined));
    await act(async () => void result.current());
    jest.clearAllMocks();
    await act(async () => respond());
    const results = [toast.success, toast.error].flatMap((show) => jest.mocked(show).mock.calls);
    expect(results).toHaveLength(1);
    expect(results[0]![1]?.id).not.toBe('checkImage');
    expect(toast.dismiss).not.toHaveBeenCalled();
  },
);
