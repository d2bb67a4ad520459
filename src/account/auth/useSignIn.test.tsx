import { act, renderHook } from '@testing-library/react-native';
import { verifySmsCode } from './authApi';
import { useSignIn } from './useSignIn';

jest.mock('./authApi', () => ({ verifySmsCode: jest.fn() }));
jest.mock('./signIn', () => ({
  signIn: async (_method: string, request: () => Promise<unknown>) => {
    await request();
    return 'signedIn';
  },
}));

test('an accepted SMS code is only reused for the same number in the same country', async () => {
  const verify = jest.mocked(verifySmsCode);
  verify.mockResolvedValue({ tokens: { isUnstored: true } } as never);
  const { result } = renderHook(useSignIn);
  for (const areaCode of ['1', '86', '1']) {
    await act(() => result.current.smsLogin(areaCode, '5550100', '123456'));
  }
  expect(verify.mock.calls.map(([areaCode]) => areaCode)).toEqual(['1', '86']);
});
