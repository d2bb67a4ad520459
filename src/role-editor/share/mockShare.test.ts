import { sensorTrack } from '@/core/analytics';
import { copyText } from '@/platform/clipboard';
import { shareText } from '@/platform/share';
import { toast } from '@/platform/toast';
import { buildRoleShareUrl, encodeRoleShareBotId, mapShareChannel, shareRole } from '.';

jest.mock('@/platform/clipboard', () => ({ copyText: jest.fn() }));
jest.mock('@/platform/share', () => ({ shareText: jest.fn() }));
const click = jest.spyOn(sensorTrack, 'click').mockImplementation();
const mockCopy = jest.mocked(copyText);
const mockShare = jest.mocked(shareText);

const t = (key: string) => key;
const ada = { templateId: 't', characterName: 'Ada' };

beforeEach(() => {
  jest.clearAllMocks();
  mockCopy.mockResolvedValue();
  mockShare.mockResolvedValue({ isShared: true });
});

test.each([
  ['00ff', 'AP8'],
  [' FBFF ', '-_8'],
  ['fb', '-w'],
  ['0123456789abcdef01234567', 'ASNFZ4mrze8BI0Vn'],
])('encodes the id "%s" as %s', (botId, encoded) => {
  expect(encodeRoleShareBotId(botId)).toBe(encoded);
});

test.each(['', ' ', 'abc', 'ab cd', '1b9d6bcd-bbfd'])(
  'the invalid id "%s" cannot be shared',
  async (botId) => {
    expect(() => encodeRoleShareBotId(botId)).toThrow('Invalid hex botId for role share');
    await shareRole(botId, t);
    expect(toast.error).toHaveBeenCalledWith('该角色无法分享', { id: 'role-share-unavailable' });
    expect(mockShare).not.toHaveBeenCalled();
  },
);

test.each([
  ['com.apple.UIKit.activity.CopyToPasteboard', 'save_link'],
  ['com.facebook.orca', 'fb/messenger'],
  ['com.instagram.threadsapp', 'threads'],
  ['com.instagram.android', 'ins'],
  ['com.atebits.Tweetie2.ShareExtension', 'x'],
  ['com.x', 'x'],
  ['jp.naver.line.Share', 'line'],
  ['com.example.mail', undefined],
  [undefined, undefined],
])('reports %s as the channel %s', (target, channel) => {
  expect(mapShareChannel(target)).toBe(channel);
});

test('the share sheet opens with the link even if copying fails', async () => {
  mockCopy.mockRejectedValue(new Error('not allowed'));
  mockShare.mockResolvedValue({ isShared: false, target: 'jp.naver.line' });
  await shareRole('00ff', t, { ...ada, roleId: 'r' });
  const text = mockShare.mock.calls[0]![0];
  expect(text).toBe(
    `我在 Ombrin 上跟 AI 朋友聊得超开心，你也快来试试看吧～\n${buildRoleShareUrl('00ff')}`,
  );
  expect(mockCopy).toHaveBeenCalledWith(text);
  expect(toast.success).not.toHaveBeenCalled();
  expect(toast.error).not.toHaveBeenCalled();
  expect(click.mock.calls.map(([event]) => event)).toEqual([
    'corner_share_click',
    'role_share_click',
  ]);
  expect(click.mock.lastCall![1]).toMatchObject({
    content_add_info: { id: 'r' },
    content_info: { id: 't', content: 'line' },
  });
});

test('a dismissed share sheet is ignored, and a failed one shows an error', async () => {
  mockShare.mockResolvedValueOnce({ isShared: false });
  await shareRole('00ff', t, ada);
  expect(click).toHaveBeenCalledTimes(1);
  expect(toast.error).not.toHaveBeenCalled();

  mockShare.mockRejectedValueOnce(new Error('no sheet'));
  await shareRole('00ff', t);
  expect(click).toHaveBeenCalledTimes(1);
  expect(toast.error).toHaveBeenCalledWith('分享功能不可用', { id: 'role-share-unavailable' });
});
