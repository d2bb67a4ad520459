import {
  EMPTY_CLONING_FORM,
  getVoiceGenerationState,
  markCloningFailed,
  markCloningFinished,
  markCloningStarted,
  setFormRecording,
  setFormVoiceName,
  VoiceGenerateState,
  type VoiceCloningForm,
} from './cloningState';

type Step = (form: VoiceCloningForm) => VoiceCloningForm;

const clone = { jobId: 'j', voiceId: 'v', previewUrl: 'p' };
const { Disabled, GenerateReady, Generating, Generated } = VoiceGenerateState;

const rename =
  (name: string): Step =>
  (form) =>
    setFormVoiceName(form, name);
const finish: Step = (form) => markCloningFinished(form, clone);
const removeFile: Step = (form) => setFormRecording(form);
const completeForm = setFormRecording(setFormVoiceName(EMPTY_CLONING_FORM, 'Me'), {
  uri: 'blob:me',
});

test.each<[title: string, steps: Step[], state: VoiceGenerateState, hasClone: boolean]>([
  ['a form with a name and a file is ready', [], GenerateReady, false],
  ['a finished job leaves a clone', [markCloningStarted, finish], Generated, true],
  ['a failed job can be repeated', [markCloningStarted, markCloningFailed], GenerateReady, false],
  [
    'a second job drops the first clone',
    [markCloningStarted, finish, markCloningStarted],
    Generating,
    false,
  ],
  [
    'a blank name disables the button during a job',
    [markCloningStarted, rename(' ')],
    Disabled,
    false,
  ],
  ['a blank name keeps the clone', [markCloningStarted, rename(' '), finish], Disabled, true],
  [
    'a name that was blank when the job finished allows another job',
    [markCloningStarted, rename(''), finish, rename('Me')],
    GenerateReady,
    true,
  ],
  [
    'a name that is restored before the job finishes keeps the clone current',
    [markCloningStarted, rename(''), rename('Me'), finish],
    Generated,
    true,
  ],
  ['removing the file drops the clone', [markCloningStarted, finish, removeFile], Disabled, false],
])('%s', (_, steps, state, hasClone) => {
  const form = steps.reduce((current, step) => step(current), completeForm);
  expect([getVoiceGenerationState(form), form.clone.kind === 'finished']).toEqual([
    state,
    hasClone,
  ]);
});
