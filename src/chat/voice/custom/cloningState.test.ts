import {
  EMPTY_CLONING_FORM,
  getCloningStep,
  VoiceGenerateState,
  withCloningFailed,
  withCloningFinished,
  withCloningStarted,
  withRecording,
  withVoiceName,
  type VoiceCloningForm,
} from './cloningState';

type Step = (form: VoiceCloningForm) => VoiceCloningForm;

const clone = { jobId: 'j', voiceId: 'v', previewUrl: 'p' };
const { Disabled, GenerateReady, Generating, Generated } = VoiceGenerateState;

const rename =
  (name: string): Step =>
  (form) =>
    withVoiceName(form, name);
const finish: Step = (form) => withCloningFinished(form, clone);
const removeFile: Step = (form) => withRecording(form);
const completeForm = withRecording(withVoiceName(EMPTY_CLONING_FORM, 'Me'), { uri: 'blob:me' });

test.each<[title: string, steps: Step[], state: VoiceGenerateState, hasClone: boolean]>([
  ['a form with a name and a file is ready', [], GenerateReady, false],
  ['a finished job leaves a clone', [withCloningStarted, finish], Generated, true],
  ['a failed job can be repeated', [withCloningStarted, withCloningFailed], GenerateReady, false],
  [
    'a second job drops the first clone',
    [withCloningStarted, finish, withCloningStarted],
    Generating,
    false,
  ],
  [
    'a blank name disables the button during a job',
    [withCloningStarted, rename(' ')],
    Disabled,
    false,
  ],
  ['a blank name keeps the clone', [withCloningStarted, rename(' '), finish], Disabled, true],
  [
    'a name that was blank when the job finished allows another job',
    [withCloningStarted, rename(''), finish, rename('Me')],
    GenerateReady,
    true,
  ],
  [
    'a name that is restored before the job finishes keeps the clone current',
    [withCloningStarted, rename(''), rename('Me'), finish],
    Generated,
    true,
  ],
  ['removing the file drops the clone', [withCloningStarted, finish, removeFile], Disabled, false],
])('%s', (_, steps, state, hasClone) => {
  const form = steps.reduce((current, step) => step(current), completeForm);
  expect([getCloningStep(form), form.clone !== undefined]).toEqual([state, hasClone]);
});
