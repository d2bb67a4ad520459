/** @jsxImportSource react */
import { useEffect, useState } from 'react';
import { Image, StyleSheet, Text, TextInput, View } from 'react-native';
import { PlainMessageList, type PlainMessage } from '../PlainMessageList';

const avatar: number = require('../../../assets/images/icon.png');

function Row({ message: { role, content } }: { message: PlainMessage }) {
  const isOwn = role === 'user';
  const words = isOwn ? content : (JSON.parse(content) as { content: string }).content;
  return (
    <View style={[styles.row, isOwn && styles.own]}>
      <Image source={avatar} style={styles.face} />
      <View style={styles.bubble}>
        <Text>{words}</Text>
      </View>
      <View>
        <Text style={styles.small}>23:46</Text>
        <Text style={styles.small}>Read</Text>
      </View>
    </View>
  );
}

/**
 * Shows the newest messages of the longest chat in bubbles like the app's. The benchmarks compare
 * the app with this page, which has almost none of the app's functions.
 */
export default function NewestMessages() {
  const [rows, setRows] = useState<PlainMessage[]>([]);
  const [draft, setDraft] = useState('');
  useEffect(() => {
    void window.bench.readLongChat().then((newest) => setRows(newest.reverse()));
  }, []);
  const send = () => {
    setRows([...rows, { id: draft, role: 'user', content: draft }]);
    setDraft('');
  };
  return (
    <>
      <PlainMessageList
        rows={rows}
        renderItem={({ item }) => <Row message={item} />}
        maintainVisibleContentPosition={{
          startRenderingFromBottom: true,
          autoscrollToBottomThreshold: 0.2,
          animateAutoScrollToBottom: false,
        }}
      />
      <View style={styles.composer}>
        <TextInput multiline value={draft} onChangeText={setDraft} />
        <Text role="button" onPress={send}>
          Send
        </Text>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8, paddingVertical: 8 },
  own: { flexDirection: 'row-reverse' },
  face: { width: 30, height: 30, borderRadius: 15 },
  bubble: { maxWidth: 250, borderRadius: 16, padding: 12, backgroundColor: '#FFE9C4' },
  small: { fontSize: 10 },
  composer: { position: 'absolute', left: 0, right: 0, bottom: 0, backgroundColor: '#FFFFFF' },
});
