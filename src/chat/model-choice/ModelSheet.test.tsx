import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { API_ERROR_TOAST, apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { atomStore, configAtom, DEFAULT_CHAT_CONFIG } from '@/core/state';
import { toast } from '@/platform/toast';
import { ModelSheet } from './ModelSheet';
import { getModelTagStyle } from './modelTags';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), put: jest.fn() },
}));

const api = jest.mocked(apiClient);
const onClose = jest.fn();

const choice = (routingKey: string, displayOrder: number, changes: object = {}) => ({
  routingKey,
  displayOrder,
  displayName: `The ${routingKey} one`,
  description: '',
  cost: 2,
  enabled: true,
  version: '1',
  ...changes,
});

async function openSheet(costMultiplier?: number): Promise<void> {
  render(
    <QueryClientProvider client={queryClient}>
      <ModelSheet show onClose={onClose} costMultiplier={costMultiplier} />
    </QueryClientProvider>,
  );
  await screen.findAllByRole('radio');
}

const getChosen = () => screen.getByRole('radio', { checked: true });
const confirmButton = () => screen.getByRole('button', { name: i18n.t('确认') });

beforeEach(() => {
  jest.clearAllMocks();
  queryClient.clear();
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, waitTime: 7 });
  api.get.mockResolvedValue([
    choice('late', 9),
    choice('gone', 1, { enabled: false }),
    choice('warm', 2, { tags: ['Recommended '] }),
  ]);
});

it('lists the enabled models in order, with their price for a message', async () => {
  await openSheet(3);
  const rows = screen.getAllByRole('radio');
  expect(rows).toHaveLength(3);
  expect(rows[0]).toBe(getChosen());
  expect(rows[1]).toHaveTextContent(`The warm one${i18n.t('推荐')}6`);
  expect(rows[2]).toHaveTextContent('The late one6');
  expect(confirmButton()).toBeDisabled();
});

it('changes the model when the user confirms', async () => {
  api.put.mockResolvedValueOnce({});
  await openSheet(0);
  fireEvent.press(screen.getByText('The warm one'));
  expect(getChosen()).toHaveTextContent(`The warm one${i18n.t('推荐')}2`);
  expect(atomStore.get(configAtom).routingKey).toBe('auto');
  await act(async () => fireEvent.press(confirmButton()));
  const changed = { ...DEFAULT_CHAT_CONFIG, waitTime: 7, routingKey: 'warm' };
  expect(atomStore.get(configAtom)).toEqual(changed);
  expect(api.put).toHaveBeenCalledWith('/v1/ai/settings', changed);
  expect(onClose).toHaveBeenCalledTimes(1);
});

it('stays open after a failed request, so that the user can try again', async () => {
  api.put.mockRejectedValueOnce(new Error('Down'));
  await openSheet();
  fireEvent.press(screen.getByText('The warm one'));
  await act(async () => fireEvent.press(confirmButton()));
  expect(toast.error).toHaveBeenCalledWith(i18n.t('切换失败，请重试'), API_ERROR_TOAST);
  expect(onClose).not.toHaveBeenCalled();
  expect(atomStore.get(configAtom).routingKey).toBe('warm');
  expect(confirmButton()).toBeEnabled();
});

test.each([
  ['Beta 測試', 'beta', 'muted'],
  ['TEST', '测试', 'tinted'],
  ['Recommend', '推荐', 'filled'],
  ['New voice', 'New voice', 'tinted'],
])('the tag "%s" is shown as "%s"', (tag, label, variant) =>
  expect(getModelTagStyle(tag)).toEqual({ label, variant }),
);
