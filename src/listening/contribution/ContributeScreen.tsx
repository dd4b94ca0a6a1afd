import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { CONSENT_VERSION } from '@/core/listening/contribution/manifest';
import { VOICES, YEARS } from '@/core/listening/contribution/meta';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { TextField } from '@/src/ui/controls/TextField';
import { TextLink } from '@/src/ui/controls/TextLink';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { usePageStyle } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { contributor } from './contributor';
import { askFirst } from './questions';
import { RecordingRow } from './RecordingRow';
import { recordings } from './recordings';

/** Lets invited reciters agree to be recorded, and manage their recordings. */
export function ContributeScreen() {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const invited = contributor.use(() => contributor.invited() !== null);
  useFocusEffect(useCallback(() => recordings.look(), []));
  return (
    <View style={styles.screen}>
      <Scene dim />
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[page, styles.content, { paddingBottom: 32 + bottom }]}
      >
        {invited ? <Invited /> : <InviteCard />}
        <Recordings invited={invited} />
        <Text style={text.fine}>{t('contrib.footer')}</Text>
      </ScrollView>
    </View>
  );
}

const REFUSED = {
  bad: 'contrib.invite.bad',
  signature: 'contrib.invite.badSignature',
  expired: 'contrib.invite.expired',
} as const;

function InviteCard() {
  const { t } = useI18n();
  const [code, setCode] = useState('');
  const [refused, setRefused] = useState<keyof typeof REFUSED | null>(null);
  const use = () => {
    const checked = contributor.accept(code);
    setRefused(checked.ok ? null : checked.reason);
  };
  return (
    <Glass style={styles.card}>
      <Text style={text.cardTitle}>{t('contrib.invite.title')}</Text>
      <Text style={text.body}>{t('contrib.invite.help')}</Text>
      <TextField
        multiline
        label={t('contrib.invite.field')}
        placeholder="VL-…"
        autoCapitalize="characters"
        autoCorrect={false}
        invalid={refused !== null}
        value={code}
        onChangeText={(next) => {
          setCode(next);
          setRefused(null);
        }}
      />
      {refused && (
        <LiveText alert style={[text.help, { color: color.error }]}>
          {t(REFUSED[refused])}
        </LiveText>
      )}
      <Button label={t('contrib.invite.use')} disabled={code.trim() === ''} onPress={use} />
    </Glass>
  );
}

function Invited() {
  const i18n = useI18n();
  const { t, date } = i18n;
  const { invite, consentAt, armed } = contributor.use();
  const [reading, setReading] = useState(false);
  if (!invite) return null;
  const until = date(new Date(invite.expiresAt - 1));
  const forget = async () => {
    if (await askFirst('forget', i18n)) contributor.forgetInvite();
  };
  return (
    <>
      <Glass strip style={styles.card}>
        <Text style={text.body}>{t('contrib.invite.ok', { id: invite.contributorId, date: until })}</Text>
        <TextLink label={t('contrib.invite.forget')} onPress={forget} />
      </Glass>
      {consentAt === null || reading ? (
        <Consent accepted={consentAt !== null} onDone={() => setReading(false)} />
      ) : (
        <Glass style={styles.card}>
          <Text style={text.body}>{t('contrib.consent.accepted', { date: date(new Date(consentAt)) })}</Text>
          <TextLink label={t('contrib.consent.readAgain')} onPress={() => setReading(true)} />
          {armed && <Text style={[text.body, { color: color.gold }]}>{t('contribR2.armed')}</Text>}
          <Button
            outlined={armed}
            label={t(armed ? 'contrib.disarm' : 'contrib.arm')}
            onPress={() => contributor.setArmed(!armed)}
          />
        </Glass>
      )}
      {consentAt !== null && <About />}
    </>
  );
}

function Consent({ accepted, onDone }: { accepted: boolean; onDone: () => void }) {
  const { t } = useI18n();
  const [said, setSaid] = useState<readonly ('adult' | 'own')[]>([]);
  return (
    <Glass style={styles.card}>
      <Text style={text.cardTitle}>{t('contrib.consent.title')}</Text>
      <Text style={text.fine}>{t('contrib.consent.version', { version: CONSENT_VERSION })}</Text>
      {t('contrib.consent.text')
        .split('\n\n')
        .map((part) => (
          <Paragraph key={part} text={part} />
        ))}
      {accepted ? (
        <Button label={t('hifz.done')} onPress={onDone} />
      ) : (
        <>
          <Chips
            multi
            label={t('contrib.consent.title')}
            value={said}
            onChange={setSaid}
            options={[
              { value: 'adult', label: t('contrib.consent.adult') },
              { value: 'own', label: t('contrib.consent.own') },
            ]}
          />
          <Button label={t('contrib.consent.agree')} disabled={said.length < 2} onPress={contributor.agree} />
        </>
      )}
    </Glass>
  );
}

/** If the text has several lines, the first is a heading. */
function Paragraph({ text: part }: { text: string }) {
  const [first, ...rest] = part.split('\n');
  if (rest.length === 0) return <Text style={text.body}>{first}</Text>;
  return (
    <View>
      <Text role="heading" style={text.smallName}>
        {first}
      </Text>
      <Text style={text.body}>{rest.join('\n')}</Text>
    </View>
  );
}

/** Asks for facts about the reciter. A second tap removes an answer. */
function About() {
  const { t } = useI18n();
  const { voice, yearsMemorising, arabicNative } = contributor.use(({ about }) => about);
  return (
    <Glass strip style={styles.card}>
      <Text style={text.label}>{t('contrib.about.title')}</Text>
      <Text style={text.help}>{t('contrib.about.voice')}</Text>
      <Chips
        again
        label={t('contrib.about.voice')}
        value={voice ?? null}
        onChange={(next) =>
          contributor.saveAbout({ voice: next === voice ? undefined : (next ?? undefined) })
        }
        options={VOICES.map((value) => ({ value, label: t(`contrib.about.voice.${value}`) }))}
      />
      <Text style={text.help}>{t('contrib.about.years')}</Text>
      <Chips
        again
        label={t('contrib.about.years')}
        value={yearsMemorising ?? null}
        onChange={(next) =>
          contributor.saveAbout({
            yearsMemorising: next === yearsMemorising ? undefined : (next ?? undefined),
          })
        }
        options={YEARS.map((value) => ({ value, label: t(`contrib.about.years.${value}`) }))}
      />
      <Chips
        multi
        label={t('contrib.about.arabic')}
        value={arabicNative ? ['yes'] : []}
        onChange={(next) => contributor.saveAbout({ arabicNative: next.length > 0 ? true : undefined })}
        options={[{ value: 'yes', label: t('contrib.about.arabic') }]}
      />
    </Glass>
  );
}

function Recordings({ invited }: { invited: boolean }) {
  const { t, date } = useI18n();
  const items = recordings.use();
  const ended = contributor.use(({ invite }) => invite?.expiresAt ?? null);
  if (!invited && items.length === 0) return null;
  return (
    <Glass strip style={styles.card} testID="recordings">
      <Text style={text.label}>{t('contrib.list')}</Text>
      {!invited && (
        <Text style={text.help}>
          {ended !== null && `${t('contribR2.inviteEnded', { date: date(new Date(ended - 1)) })} `}
          {t('contribR2.noInvite')}
        </Text>
      )}
      {items.length === 0 && <Text style={text.body}>{t('contrib.none')}</Text>}
      {items.map((item) => (
        <RecordingRow key={item.meta.id} item={item} />
      ))}
      <Text style={text.fine}>{t('contribR2.list.footer')}</Text>
    </Glass>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { paddingTop: 12, gap: 16 },
  card: { padding: 20, gap: 14 },
});
