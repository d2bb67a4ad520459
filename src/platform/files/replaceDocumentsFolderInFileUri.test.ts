import { replaceDocumentsFolderInFileUri } from './replaceDocumentsFolderInFileUri';

const getIphoneUri = (installationId: string, name = '') =>
  `file:///var/mobile/Containers/Data/Application/${installationId}/Documents/${name}`;

test.each([
  [
    'changes a document from before an update',
    getIphoneUri('OLD', 'a/b.aac'),
    getIphoneUri('NEW', 'a/b.aac'),
  ],
  [
    'keeps a file in another folder',
    'file:///var/mobile/tmp/b.aac',
    'file:///var/mobile/tmp/b.aac',
  ],
  ['keeps a remote address', 'https://a.test/b.aac', 'https://a.test/b.aac'],
])('on an iPhone, %s', (_, storedUri, currentUri) =>
  expect(replaceDocumentsFolderInFileUri(storedUri, getIphoneUri('NEW'))).toBe(currentUri),
);

test('on Android, keeps every address', () => {
  const uri = 'file:///data/user/0/app/files/a.aac';
  expect(replaceDocumentsFolderInFileUri(uri, 'file:///data/user/0/app/files/')).toBe(uri);
});
