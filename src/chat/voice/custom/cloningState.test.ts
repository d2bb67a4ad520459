import {
  copyFormWithCloningFailed,
  copyFormWithCloningFinished,
  copyFormWithCloningStarted,
  copyFormWithRecording,
  copyFormWithVoiceName,
  EMPTY_CLONING_FORM,
  getVoiceGenerateState,
  VoiceGenerateState,
  type VoiceCloningForm,
} from './cloningState';

type Step = (form: VoiceCloningForm) => VoiceCloningForm;

const clone = { jobId: 'j', voiceId: 'v', previewUrl: 'p' };
const { Disabled, GenerateReady, Generating, Generated } = VoiceGenerateState;

const rename =
  (name: string): Step =>
  (form) =>
    copyFormWithVoiceName(form, name);
const finish: Step = (form) => copyFormWithCloningFinished(form, clone);
const removeFile: Step = (form) => copyFormWithRecording(form);
const completeForm = copyFormWithRecording(copyFormWithVoiceName(EMPTY_CLONING_FORM, 'Me'), {
  uri: 'blob:me',
});

test.each<[title: string, steps: Step[], state: VoiceGenerateState, hasClone: boolean]>([
  ['a form with a name and a file is ready', [], GenerateReady, false],
  ['a finished job leaves a clone', [copyFormWithCloningStarted, finish], Generated, true],
  [
    'a failed job can be repeated',
    [copyFormWithCloningStarted, copyFormWithCloningFailed],
    GenerateReady,
    false,
  ],
  [
    'a second job drops the first clone',
    [copyFormWithCloningStarted, finish, copyFormWithCloningStarted],
    Generating,
    false,
  ],
  [
    'a blank name disables the button during a job',
    [copyFormWithCloningStarted, rename(' ')],
    Disabled,
    false,
  ],
  [
    'a blank name keeps the clone',
    [copyFormWithCloningStarted, rename(' '), finish],
    Disabled,
    true,
  ],
  [
    'a name that was blank when the job finished allows another job',
    [copyFormWithCloningStarted, rename(''), finish, rename('Me')],
    GenerateReady,
    true,
  ],
  [
    'a name that is restored before the job finishes keeps the clone current',
    [copyFormWithCloningStarted, rename(''), rename('Me'), finish],
    Generated,
    true,
  ],
  [
    'removing the file drops the clone',
    [copyFormWithCloningStarted, finish, removeFile],
    Disabled,
    false,
  ],
])('%s', (_, steps, state, hasClone) => {
  const form = steps.reduce((current, step) => step(current), completeForm);
  expect([getVoiceGenerateState(form), form.clone !== undefined]).toEqual([state, hasClone]);
});
