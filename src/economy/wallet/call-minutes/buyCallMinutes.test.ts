import { AxiosError, type AxiosResponse } from 'axios';
import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { toast } from '@/platform/toast';
import { buyCallMinutes } from './buyCallMinutes';

jest.mock('@/core/i18n/setWebPageLanguage', () => ({ setWebPageLanguage: () => undefined }));
jest.mock('@/core/i18n', () => ({
  ...jest.requireActual('@/core/i18n'),
  i18n: { t: (key: string) => key, language: 'en' },
}));
jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() } }));

const get = jest.spyOn(apiClient, 'get');
const post = jest.spyOn(apiClient, 'post');
const product = { id: 'call-30', callMinutes: 30, price: 220 };

const DELAYED = '购买成功，但时长到账延迟，请稍后刷新重试';
const DONE = '购买成功，{{count}}分钟通话时长已到账~';
const FAILED = '购买失败，请稍后重试';
const UNCLEAR = '没有收到回应，请先查看余额，再决定是否重新购买';
const BALANCE_TOO_LOW = 'pirra余额不足，请先充值pirra~';

const getShownTexts = () =>
  [toast.success, toast.error].flatMap((showToast) =>
    jest.mocked(showToast).mock.calls.map(([text]) => text),
  );

const createAssets = (balance: number, callMinutesBalance = 0) => ({
  asset: { balance, callMinutesBalance },
});

beforeEach(() => {
  jest.resetAllMocks();
  // Start with an outdated balance in the cache. A purchase must fetch the current balance.
  queryClient.setQueryData([queryKeys.assets], createAssets(500, 5));
});
afterAll(() => queryClient.clear());

const networkError = new AxiosError('Network Error', 'ERR_NETWORK');
const createServerError = (status: number) =>
  new AxiosError('', '', undefined, null, { status } as AxiosResponse);
const gatewayTimeout = createServerError(504);
const rejection = createServerError(400);

const respondWith = (value: object) =>
  value instanceof Error ? Promise.reject(value) : Promise.resolve(value);

test.each([
  ['the minutes have arrived', createAssets(220), { product }, createAssets(0, 30), DONE],
  ['the minutes arrive later', createAssets(220), { product }, createAssets(0), DELAYED],
  ['only older minutes are left', createAssets(220, 5), { product }, createAssets(0, 5), DELAYED],
  ['the balance cannot be fetched afterwards', createAssets(220), { product }, networkError, DONE],
  ['the balance was unknown before', networkError, { product }, createAssets(0, 30), DONE],
  [
    'the response is lost, but the minutes have arrived',
    createAssets(500, 5),
    networkError,
    createAssets(280, 35),
    DONE,
  ],
  [
    'the response is lost during a call, which has used two minutes in the meantime',
    createAssets(500, 5),
    networkError,
    createAssets(280, 33),
    DONE,
  ],
  [
    'the response is lost, and no minutes have arrived',
    createAssets(500, 5),
    networkError,
    createAssets(500, 5),
    UNCLEAR,
  ],
  ['the network stays down', createAssets(500, 5), networkError, networkError, UNCLEAR],
  [
    'the response is lost, and another device has also bought minutes',
    createAssets(500, 5),
    networkError,
    createAssets(60, 65),
    UNCLEAR,
  ],
  [
    'the server fails after the payment',
    createAssets(500, 5),
    gatewayTimeout,
    createAssets(280, 35),
    DONE,
  ],
  [
    'the server fails, and only another device has bought minutes',
    createAssets(280, 35),
    gatewayTimeout,
    createAssets(280, 35),
    UNCLEAR,
  ],
  ['the server rejects the order', createAssets(500, 5), rejection, createAssets(500, 5), FAILED],
])('the result is correct if %s', async (_case, before, purchase, after, text) => {
  get
    .mockImplementation(() => respondWith(after))
    .mockImplementationOnce(() => respondWith(before));
  post.mockImplementation(() => respondWith(purchase));
  await buyCallMinutes(product);
  expect(getShownTexts()).toEqual([text]);
  expect(post).toHaveBeenCalledTimes(1);
});

test('a low balance sends no order, and an ended session shows no result', async () => {
  get.mockResolvedValueOnce(createAssets(219));
  await buyCallMinutes(product);
  expect(getShownTexts()).toEqual([BALANCE_TOO_LOW]);
  expect(post).not.toHaveBeenCalled();

  jest.clearAllMocks();
  get.mockResolvedValueOnce(createAssets(220));
  post.mockImplementation(async () => {
    abortAllRunningTasksOfSession();
    return { product };
  });
  await buyCallMinutes(product);
  expect(getShownTexts()).toEqual([]);
  expect(get).toHaveBeenCalledTimes(1);
});
