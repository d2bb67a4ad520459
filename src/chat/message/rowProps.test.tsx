import { render } from '@testing-library/react-native';
import { memo } from 'react';
import type { Contact } from '@/model';
import { useMemoizedContactForMessageRows } from './useMemoizedContactForMessageRows';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

interface RowProps {
  contact?: Contact;
  onPress: () => string;
  onQuote?: () => void;
}

const onRender = jest.fn<void, [RowProps]>();
const Row = memo(function Row(props: RowProps) {
  onRender(props);
  return null;
});

function List({ contact, onPress, onQuote }: RowProps) {
  return (
    <Row
      contact={useMemoizedContactForMessageRows(contact)}
      {...useStableCallbacks({ onPress, onQuote })}
    />
  );
}

const mika: Contact = { id: 'mika', name: 'Mika', lastMessage: 'hi' };

test('a row re-renders only if the data that it shows has changed, and calls the latest handlers', () => {
  const { rerender } = render(<List contact={mika} onPress={() => 'first'} />);
  rerender(<List contact={{ ...mika, lastMessage: 'bye' }} onPress={() => 'second'} />);
  expect(onRender).toHaveBeenCalledTimes(1);
  const [row] = onRender.mock.calls[0]!;
  expect(row.onPress()).toBe('second');
  expect(row.onQuote).toBeUndefined();

  const shown = [{ blocked: true }, { sourceDeleted: true }];
  shown.forEach((change, index) => {
    rerender(<List contact={{ ...mika, ...change }} onPress={() => 'third'} />);
    expect(onRender).toHaveBeenCalledTimes(index + 2);
    expect(onRender.mock.lastCall![0].contact).toMatchObject(change);
  });
});
