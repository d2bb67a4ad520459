import { startTestBackend } from '../testing/testBackend';
import type { TestBackend } from '../testing/testBackend';

const MINUTE_MS = 60_000;
let backend: TestBackend;

beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());
beforeEach(() => {
  backend.clock.ahead = 0;
});

const askForCode = async (email: string) => {
  const reply = await backend.send('POST', '/v1/auth/loginOrSignup/email/get', { email });
  return { reply, code: backend.codes.get(email) ?? '' };
};
const tryCode = (email: string, code: string) =>
  backend.send('POST', '/v1/auth/loginOrSignup/email/verify', { email, code });
const getWrongCode = (code: string) => (code === '111111' ? '222222' : '111111');
const profile = (access: string) =>
  backend.send('GET', '/v1/user/profile', undefined, { 'x-zarp-access-token': access });
const refresh = (token: string) =>
  backend.send('POST', '/app_auth_tokens.refresh', undefined, { 'x-zarp-refresh-token': token });

describe('sign-in codes', () => {
  it('sign in once, to the same account each time', async () => {
    const firstSession = await backend.signIn('anna@example.com');
    const secondSession = await backend.signIn('anna@example.com');
    expect(firstSession.reply.body).toMatchObject({
      isSignUp: true,
      profile: { email: 'anna@example.com' },
    });
    expect(secondSession.reply.body).toMatchObject({
      isSignUp: false,
      profile: { uid: firstSession.uid },
    });
    const usedCode = backend.codes.get('anna@example.com') ?? '';
    expect((await tryCode('anna@example.com', usedCode)).status).toBe(400);
  });

  it('expire after five minutes, or after five wrong tries, which new codes do not reset', async () => {
    const expired = await askForCode('late@example.com');
    backend.clock.ahead = 5 * MINUTE_MS + 1;
    expect((await tryCode('late@example.com', expired.code)).body.message).toBe('CodeExpired');

    const { code } = await askForCode('guess@example.com');
    for (let tries = 0; tries < 3; tries++) await tryCode('guess@example.com', getWrongCode(code));
    const newCode = await askForCode('guess@example.com');
    for (let tries = 0; tries < 2; tries++) {
      await tryCode('guess@example.com', getWrongCode(newCode.code));
    }
    expect((await tryCode('guess@example.com', newCode.code)).status).toBe(429);
    expect((await askForCode('guess@example.com')).reply.status).toBe(429);
    backend.clock.ahead += 6 * MINUTE_MS;
    const { code: finalCode } = await askForCode('guess@example.com');
    expect((await tryCode('guess@example.com', finalCode)).status).toBe(200);
  });

  it('are not sent to invalid addresses; the error is in the language of the request', async () => {
    const reply = await backend.send(
      'POST',
      '/v1/auth/loginOrSignup/email/get',
      { email: 'anna@example' },
      { 'x-locale': 'zh-TW' },
    );
    expect(reply.status).toBe(400);
    expect(reply.body.toast).toBe('請輸入正確的電子郵件地址');
  });
});

describe('tokens', () => {
  it('are required and expire, and a refresh replaces both', async () => {
    const { tokens } = await backend.signIn('ben@example.com');
    expect((await profile('')).status).toBe(401);
    backend.clock.ahead = 61 * MINUTE_MS;
    expect((await profile(tokens.access)).status).toBe(401);

    const newTokens = (await refresh(tokens.refresh)).body;
    expect((await profile(newTokens['x-zarp-access-token'])).status).toBe(200);
    expect((await refresh(newTokens['x-zarp-refresh-token'])).status).toBe(200);
    expect((await refresh(tokens.refresh)).status).toBe(401);
  });

  it('still work after a refresh whose response was lost, and for requests in flight', async () => {
    const { tokens } = await backend.signIn('cleo@example.com');
    for (let crash = 0; crash < 3; crash += 1) {
      const { body } = await refresh(tokens.refresh);
      expect((await profile(body['x-zarp-access-token'])).status).toBe(200);
      if (crash === 0) expect((await profile(tokens.access)).status).toBe(200);
    }
  });
});

describe('a cancelled account', () => {
  it('can be restored by signing in again, and is deleted after its delay', async () => {
    const dora = await backend.signIn('dora@example.com');
    await dora.call('POST', '/v1/auth/cancelAccount', { delaySeconds: 60 });
    expect((await profile(dora.tokens.access)).status).toBe(401);

    const { reply } = await backend.signIn('dora@example.com');
    expect(reply.body).toMatchObject({ code: 1004 });
    const token = reply.body.extra.abortCancellationToken;
    const abort = () =>
      backend.send('POST', '/v1/auth/loginAndAbortAccountCancellation', { token });
    const restored = await abort();
    expect(restored.body).toMatchObject({ isSignUp: false, profile: { uid: dora.uid } });
    expect((await abort()).status).toBe(400);

    const returningUser = await backend.signIn('dora@example.com');
    await returningUser.call('POST', '/v1/auth/cancelAccount', { delaySeconds: 60 });
    backend.clock.ahead = 2 * MINUTE_MS;
    expect((await backend.signIn('dora@example.com')).reply.body.isSignUp).toBe(true);
  });

  it('is deleted within an hour, even if nobody signs in', async () => {
    const intervalSpy = jest.spyOn(globalThis, 'setInterval');
    const otherBackend = await startTestBackend();
    const runHourlyTask = intervalSpy.mock.calls.find(([, delay]) => delay === 60 * MINUTE_MS)?.[0];
    intervalSpy.mockRestore();
    const [anna, ben] = [
      await otherBackend.signIn('a@example.com'),
      await otherBackend.signIn('b@example.com'),
    ];
    const role = { nickname: 'Noa', creationMode: 'PROFESSIONAL' };
    const path = `/v1/bot/${(await anna.call('POST', '/v1/bot', role)).body.id}`;
    await anna.call('POST', '/v1/auth/cancelAccount', { delaySeconds: 60 });
    runHourlyTask?.();
    expect((await ben.call('GET', path)).status).toBe(200);
    otherBackend.clock.ahead = 2 * MINUTE_MS;
    runHourlyTask?.();
    expect((await ben.call('GET', path)).status).toBe(404);
    await otherBackend.stop();
  });
});

it('binds a phone number that nobody else has', async () => {
  const number = { areaCode: '86', mobilePhoneNumber: '13800138000' };
  const requestSmsCode = () =>
    backend.send('POST', '/v1/auth/loginOrSignup/sms/getWithCaptcha', {
      ...number,
      captchaVerifyParam: 'solved',
    });
  const bind = async (email: string) => {
    const user = await backend.signIn(email);
    await requestSmsCode();
    const verifyCode = backend.codes.get('+8613800138000');
    return user.call('POST', '/v1/auth/bind/sms', { ...number, verifyCode, replaceOwner: false });
  };
  expect((await bind('emil@example.com')).status).toBe(200);
  expect((await bind('fred@example.com')).body.code).toBe(1005);
});

it('links two accounts with a code that works once', async () => {
  const anna = await backend.signIn('anna@example.com');
  const emil = await backend.signIn('emil@example.com');
  await anna.call('PATCH', '/v1/user/profile', { nickname: 'Anna' });
  const { code } = (await anna.call('POST', '/v1/auth/bind/uid2/code', { ttl: 60 })).body;
  const ask = (step: string, typed: string) =>
    emil.call('POST', `/v1/auth/bind/uid2/${step}`, { code: typed });

  expect((await ask('verify', 'WRONG')).body.toast).toMatch(/not right/);
  expect((await ask('check', ` ${code.toLowerCase()} `)).body).toEqual({ nickname: 'Anna' });
  expect((await ask('verify', code)).status).toBe(200);
  expect((await ask('verify', code)).status).toBe(400);
  const { uid2 } = (await emil.call('GET', '/v1/user/profile')).body;
  expect((await emil.call('POST', '/v1/user/profile/public', { uid: uid2 })).body).toEqual({
    nickname: 'Anna',
  });
});

it('rewards a new user once for reporting where they heard of the app', async () => {
  const user = await backend.signIn('gina@example.com');
  const friend = await backend.signIn('gus@example.com');
  const { inviteCode } = (await friend.call('GET', '/v1/campaign/invitation/code')).body;
  // First give the user another reward that has the same title in the list of bills. The backend
  // must not confuse the two rewards.
  await user.call('POST', '/v1/campaign/invitation/bind', inviteCode);
  const balance = async () => (await user.call('GET', '/v1/assets/detail')).body.asset.balance;
  const before = await balance();
  for (const utmSource of ['friend', 'tiktok']) {
    await user.call('PATCH', '/v1/user/profile/utm', { utmSource });
  }
  expect(await balance()).toBe(before + 100);
});
