import { act, renderHook } from '@testing-library/react-native';
import { appleService } from './appleService';
import { appleLoginOrSignup, verifySmsCode } from './authApi';
import { useSignIn } from './useSignIn';

jest.mock('./authApi', () => ({ appleLoginOrSignup: jest.fn(), verifySmsCode: jest.fn() }));
const mockReplies: unknown[] = [];
jest.mock('./signIn', () => ({
  signIn: async (_method: string, request: () => Promise<unknown>) => {
    mockReplies.push(await request());
    return 'signedIn';
  },
}));

test('an accepted SMS code is only reused for the same number in the same country', async () => {
  const verify = jest.mocked(verifySmsCode);
  verify.mockResolvedValue({ tokens: { isStored: false } } as never);
  const { result } = renderHook(useSignIn);
  for (const areaCode of ['1', '86', '1']) {
    await act(() => result.current.smsLogin(areaCode, '5550100', '123456'));
  }
  expect(verify.mock.calls.map(([areaCode]) => areaCode)).toEqual(['1', '86']);
});

test('the name from Apple, which comes only once, is kept if the first attempt fails', async () => {
  const createCredentials = (userIdentifier: string) => ({
    authorizationCode: 'code',
    identityToken: 'token',
    userIdentifier,
  });
  jest
    .spyOn(appleService, 'login')
    .mockResolvedValueOnce({ credentials: createCredentials('mei'), givenName: 'Mei' })
    .mockResolvedValueOnce({ credentials: createCredentials('mei') })
    .mockResolvedValueOnce({ credentials: createCredentials('ben') });
  jest
    .mocked(appleLoginOrSignup)
    .mockRejectedValueOnce(new Error('No connection'))
    .mockResolvedValue({} as never);
  mockReplies.length = 0;
  const { result } = renderHook(useSignIn);
  await act(() => expect(result.current.appleLogin()).rejects.toThrow('No connection'));
  await act(() => result.current.appleLogin());
  await act(() => result.current.appleLogin());
  expect(mockReplies).toEqual([{ givenName: 'Mei' }, { givenName: undefined }]);
});
