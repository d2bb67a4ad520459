import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { atomStore, getGroupById, groupsAtom, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { testGroup } from '../records/testing';
import { GroupNameModal } from './GroupNameModal';
import { saveGroupName } from './saveGroupName';

jest.mock('expo-router', () => ({ useNavigation: () => ({ isFocused: () => true }) }));

const CHECK = 'POST /v1/ai/text/check';
const RENAME = 'PUT /v1/chat/conversations/manage/info';

function Page() {
  const [show, setShow] = useState(true);
  const [now] = useAtomValue(groupsAtom);
  return (
    <GroupNameModal
      show={show}
      group={now!}
      onClose={() => setShow(false)}
      onReopen={() => setShow(true)}
    />
  );
}

const getField = () => screen.getByLabelText('Group name');
const save = async (name: string) => {
  fireEvent.changeText(getField(), name);
  await act(async () => {
    fireEvent(getField(), 'submitEditing');
    fireEvent(getField(), 'submitEditing');
  });
};

beforeEach(() => {
  jest.clearAllMocks();
  atomStore.set(groupsAtom, [testGroup]);
  render(<Page />);
});

test.each([
  ['an empty name', '  '],
  ['the old name', ' Picnic '],
])('%s is not saved', async (_, name) => {
  const calls = mockApi({});
  await save(name);
  expect(calls).toEqual([]);
  expect(getField().props.value).toBe(name);
});

test('a name is saved once, trimmed and without a truncated emoji', async () => {
  const calls = mockApi({ [CHECK]: { body: { isApproved: true } }, [RENAME]: {} });
  await save(` ${'a'.repeat(18)}🧺`);
  expect(calls).toEqual([CHECK, RENAME]);
  expect(getGroupById('local')?.name).toBe('a'.repeat(18));
  expect(screen.queryByLabelText('Group name')).toBeNull();
});

test.each([
  ['the content review refuses', { [CHECK]: { body: { isApproved: false } } }],
  ['cannot be saved', { [CHECK]: { body: { isApproved: true } }, [RENAME]: { status: 503 } }],
])('a name that %s is shown again for editing', async (_, answers) => {
  mockApi(answers);
  await save('Feast');
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(getField().props.value).toBe('Feast');
  expect(getGroupById('local')?.name).toBe('Picnic');
});

test('the text in the field stays if the group gets another name meanwhile', () => {
  fireEvent.changeText(getField(), 'Feast');
  act(() => atomStore.set(groupsAtom, [{ ...testGroup, name: 'Lunch' }]));
  expect(getField().props.value).toBe('Feast');
});

test('a new name is shown at once, and replaced by the last saved name if saving fails', async () => {
  const answers = [{}, { status: 503 }];
  mockApi({ [CHECK]: { body: { isApproved: true } }, [RENAME]: () => answers.shift()! });
  const names = () => getGroupById('local')?.name;
  await act(async () => {
    const first = saveGroupName('local', 'Lunch');
    expect(names()).toBe('Lunch');
    const second = saveGroupName('local', 'Dinner');
    expect(names()).toBe('Dinner');
    expect(await Promise.all([first, second])).toEqual([true, false]);
  });
  expect(names()).toBe('Lunch');
  expect(toast.success).not.toHaveBeenCalled();
});
