import {
  changeRecording,
  changeVoiceName,
  EMPTY_CLONING_FORM,
  failCloning,
  finishCloning,
  getGenerateState,
  startCloning,
  VoiceGenerateState,
  type CloningForm,
} from './cloningState';

type Step = (form: CloningForm) => CloningForm;

const clone = { jobId: 'j', voiceId: 'v', previewUrl: 'p' };
const { Disabled, GenerateReady, Generating, Generated } = VoiceGenerateState;

const rename =
  (name: string): Step =>
  (form) =>
    changeVoiceName(form, name);
const finish: Step = (form) => finishCloning(form, clone);
const removeFile: Step = (form) => changeRecording(form);
const completeForm = changeRecording(changeVoiceName(EMPTY_CLONING_FORM, 'Me'), { uri: 'blob:me' });

test.each<[title: string, steps: Step[], state: VoiceGenerateState, hasClone: boolean]>([
  ['a form with a name and a file is ready', [], GenerateReady, false],
  ['a finished job leaves a clone', [startCloning, finish], Generated, true],
  ['a failed job can be repeated', [startCloning, failCloning], GenerateReady, false],
  ['a second job drops the first clone', [startCloning, finish, startCloning], Generating, false],
  ['a blank name disables the button during a job', [startCloning, rename(' ')], Disabled, false],
  ['a blank name keeps the clone', [startCloning, rename(' '), finish], Disabled, true],
  [
    'a name that was blank when the job finished allows another job',
    [startCloning, rename(''), finish, rename('Me')],
    GenerateReady,
    true,
  ],
  [
    'a name that is restored before the job finishes keeps the clone current',
    [startCloning, rename(''), rename('Me'), finish],
    Generated,
    true,
  ],
  ['removing the file drops the clone', [startCloning, finish, removeFile], Disabled, false],
])('%s', (_, steps, state, hasClone) => {
  const form = steps.reduce((current, step) => step(current), completeForm);
  expect([getGenerateState(form), form.clone !== undefined]).toEqual([state, hasClone]);
});
