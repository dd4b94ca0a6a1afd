import { type ComponentRef, useRef, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { withNumberTied } from '@/core/quran/words';
import { SHARE_CARD, SHARE_TYPE, type ShareContent, shareText } from '@/core/reader/share';
import { takePicture } from '@/src/platform/picture';
import { share } from '@/src/platform/share';
import { scriptFamily } from '@/src/quran/fonts';
import { AyahGround } from '@/src/stage/AyahWorld';
import { Ornament } from '@/src/stage/pieces';
import { Button } from '@/src/ui/controls/Button';
import { useI18n } from '@/src/ui/i18n';
import { SheetFooter } from '@/src/ui/SheetFooter';
import { text } from '@/src/ui/text-styles';
import { color, font } from '@/src/ui/theme';
import { directionStyle } from '../direction-style';

type Props = { content: ShareContent; onCopy: (text: string) => void; onDone: () => void };

/** Shares an ayah as a picture. Ignores the phone's text size, so that the picture looks the same everywhere. */
export function ShareCard({ content, onCopy, onDone }: Props) {
  const { t } = useI18n();
  const card = useRef<ComponentRef<typeof View>>(null);
  const [room, setRoom] = useState<number>(SHARE_CARD.width);
  const [height, setHeight] = useState<number>(SHARE_CARD.least);
  const [busy, setBusy] = useState(false);
  const scale = Math.min(1, room / SHARE_CARD.width);
  const type = SHARE_TYPE[content.size];

  const sharePicture = async () => {
    setBusy(true);
    const enlarged = SHARE_CARD.picture / SHARE_CARD.width;
    const size = { width: SHARE_CARD.picture, height: Math.round(height * enlarged) };
    const picture = card.current && (await takePicture(card.current, size));
    const title = t('reader.r2.share.title');
    const file = { type: 'image/jpeg', name: 'ayah.jpg', title };
    const taken = picture !== null && (await share.file(picture, file));
    if (!taken) await share.text(shareText(content), title);
    setBusy(false);
    onDone();
  };
  return (
    <View onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)} style={styles.body}>
      <View
        testID="reader.share.preview"
        style={[styles.preview, { width: SHARE_CARD.width * scale, height: height * scale }]}
      >
        <View style={{ transform: [{ scale }], transformOrigin: 'top left' }}>
          <View
            ref={card}
            testID="reader.share.card"
            collapsable={false}
            accessible
            role="img"
            aria-label={t('reader.r2.share.card', { ref: content.reference })}
            onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
            style={styles.card}
          >
            <AyahGround width={SHARE_CARD.width} height={height} reducedMotion />
            <Text allowFontScaling={false} style={styles.label}>
              {content.label}
            </Text>
            <Ornament />
            <View style={styles.words}>
              {content.arabic !== '' && (
                <Text
                  allowFontScaling={false}
                  style={[
                    styles.arabic,
                    {
                      fontFamily: scriptFamily(content.arabicFont),
                      fontSize: type.arabic,
                      lineHeight: 2 * type.arabic,
                    },
                  ]}
                >
                  {withNumberTied(content.arabic)}
                </Text>
              )}
              {content.meaning !== '' && (
                <Text
                  allowFontScaling={false}
                  style={[
                    styles.meaning,
                    {
                      fontSize: type.meaning,
                      lineHeight: type.lines,
                    },
                    directionStyle(content.meaningDir, type.meaning),
                    { textAlign: 'center' },
                  ]}
                >
                  {content.meaning}
                </Text>
              )}
              <Text allowFontScaling={false} style={styles.reference}>
                {content.reference}
              </Text>
              <Text allowFontScaling={false} style={styles.source}>
                {[content.meaningSource, content.arabicSource].filter(Boolean).join('\n')}
              </Text>
            </View>
            <Ornament />
            <View style={styles.by}>
              <Image source={require('@/src/assets/app/velmo-mark.png')} style={styles.logo} />
              <Text allowFontScaling={false} style={styles.mark}>
                {t('reader.r2.share.mark')}
              </Text>
            </View>
          </View>
        </View>
      </View>
      <Text style={text.help}>
        {t(content.plain.arabic === content.arabic ? 'reader.r2.share.note' : 'reader.r2.share.note.madinah')}
      </Text>
      <SheetFooter>
        <View style={styles.buttons}>
          <Button
            testID="reader.share.picture"
            icon="share"
            busy={busy}
            label={t('reader.r2.share.picture')}
            onPress={sharePicture}
            style={styles.button}
          />
          <Button
            testID="reader.share.copy"
            outlined
            icon="copy"
            label={t('reader.r2.share.text')}
            onPress={() => onCopy(shareText(content))}
            style={styles.button}
          />
        </View>
      </SheetFooter>
    </View>
  );
}

const centred = { textAlign: 'center', color: color.cream2 } as const;

const styles = StyleSheet.create({
  body: { gap: 12 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  button: { flexGrow: 1, alignSelf: 'auto' },
  preview: { alignSelf: 'center', overflow: 'hidden', borderRadius: 20, marginBottom: 6 },
  card: {
    width: SHARE_CARD.width,
    minHeight: SHARE_CARD.least,
    alignItems: 'center',
    paddingTop: 30,
    paddingBottom: 24,
    paddingHorizontal: 28,
    overflow: 'hidden',
    backgroundColor: '#05121c',
  },
  label: {
    ...centred,
    fontFamily: font.caps,
    fontSize: 10.5,
    letterSpacing: 3.2,
    textTransform: 'uppercase',
    color: color.goldLine,
  },
  words: { flexGrow: 1, justifyContent: 'center', alignSelf: 'stretch' },
  arabic: {
    textAlign: 'center',
    writingDirection: 'rtl',
    color: color.gold,
    textShadowColor: 'rgba(245, 194, 124, 0.35)',
    textShadowRadius: 18,
  },
  meaning: { ...centred, marginTop: 14, fontFamily: font.text, color: color.cream },
  reference: { ...centred, marginTop: 14, fontFamily: font.textStrong, fontSize: 15 },
  source: {
    ...centred,
    marginTop: 4,
    fontFamily: font.text,
    fontSize: 11,
    lineHeight: 15,
    color: color.cream3,
  },
  by: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  logo: { width: 16, height: 16 },
  mark: {
    ...centred,
    fontFamily: font.caps,
    fontSize: 10,
    letterSpacing: 3,
    textTransform: 'uppercase',
  },
});
