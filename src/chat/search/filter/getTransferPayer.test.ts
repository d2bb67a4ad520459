import type { ChatTransferRecord } from '../content/transferRecords';
import { getTransferPayer } from './getTransferPayer';

const me = { name: 'Robin', ids: ['user', 'linked'] };
const role = { name: 'Noa', ids: ['contact', 'server'] };

test.each([
  ['linked', 'assistant', me],
  ['server', 'user', role],
  ['', 'user', me],
  ['somebody', 'assistant', role],
])(
  'finds the payer of a transfer with the payer id %j in a message of the %s',
  (transferRoleId, author, payer) => {
    const record = { message: { role: author }, action: { transferRoleId } } as ChatTransferRecord;
    expect(getTransferPayer(record, me, role)).toBe(payer);
  },
);
