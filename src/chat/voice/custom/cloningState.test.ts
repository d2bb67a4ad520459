import {
  begun,
  EMPTY_CLONING,
  ended,
  getGenerateState,
  VoiceGenerateState,
  withFile,
  withName,
  type Cloning,
} from './cloningState';

const clone = { jobId: 'j', voiceId: 'v', previewUrl: 'p' };
const file = { uri: 'blob:me' };
const { Disabled, GenerateReady, Generating, Generated } = VoiceGenerateState;

const name =
  (text: string) =>
  (cloning: Cloning): Cloning =>
    withName(cloning, text);
const succeed = (cloning: Cloning) => ended(cloning, clone);
const fail = (cloning: Cloning) => ended(cloning);
const filled = withFile(withName(EMPTY_CLONING, 'Me'), file);

test.each<[what: string, steps: ((cloning: Cloning) => Cloning)[], state: number, kept: boolean]>([
  ['is ready with a name and a file', [], GenerateReady, false],
  ['runs and ends', [begun, succeed], Generated, true],
  ['can be tried again after a failure', [begun, fail], GenerateReady, false],
  ['has nothing to save while a second run goes on', [begun, succeed, begun], Generating, false],
  ['needs a name while it runs', [begun, name(' ')], Disabled, false],
  ['keeps what was made without a name', [begun, name(' '), succeed], Disabled, true],
  ['starts over after that', [begun, name(''), succeed, name('Me')], GenerateReady, true],
  [
    'goes on when the name is back in time',
    [begun, name(''), name('Me'), succeed],
    Generated,
    true,
  ],
  [
    'loses what was made with its file',
    [begun, succeed, (cloning) => withFile(cloning)],
    Disabled,
    false,
  ],
])('the form %s', (_, steps, state, kept) => {
  const cloning = steps.reduce((current, step) => step(current), filled);
  expect([getGenerateState(cloning), !!cloning.clone]).toEqual([state, kept]);
});
