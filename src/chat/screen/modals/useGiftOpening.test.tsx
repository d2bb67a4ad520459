import { act, render } from '@testing-library/react-native';
import { router } from 'expo-router';
import { GiftOpenOverlay } from '@/gift-shop';
import type { LocalMessage } from '@/model';
import { useGiftOpening } from './useGiftOpening';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));
jest.mock('@/gift-shop', () => ({ GiftOpenOverlay: jest.fn(() => null) }));

const gift = (id: string, cabinetEntryId: string): LocalMessage => ({
  ...{ id, role: 'user', createdAt: 1 },
  content: JSON.stringify({
    ...{ type: 'gift', productCode: 'love_heart', giftAction: 'open', message: '', orderId: 'o' },
    cabinetEntryId,
  }),
});

test('a gift opens in an overlay, which leads to the gift in the cabinet', () => {
  const handleOpenGift = jest.fn();
  const messages = [gift('a', '7'), gift('b', '')];
  let openGift: (messageId: string, productCode: string) => void;
  function Chat() {
    const { open, modal } = useGiftOpening({ chatId: 'noa', chat: { messages, handleOpenGift } });
    openGift = open;
    return modal;
  }
  render(<Chat />);
  const overlay = () => jest.mocked(GiftOpenOverlay).mock.lastCall?.[0];
  const open = (id: string) => act(() => openGift(id, 'love_heart'));

  open('gone');
  expect(overlay()).toBeUndefined();
  for (const message of messages) {
    open(message.id);
    expect(overlay()).toMatchObject({ visible: true, message });
    act(() => overlay()!.onListenHeart!());
    expect(overlay()!.visible).toBe(false);
  }
  expect(handleOpenGift.mock.calls).toEqual([['gone'], ['a'], ['b']]);
  expect(jest.mocked(router.push).mock.calls).toEqual([
    [{ pathname: '/gift-shop/cabinet', params: { contactId: 'noa', cabinetEntryId: '7' } }],
    [{ pathname: '/gift-shop/cabinet', params: { contactId: 'noa' } }],
  ]);
});
