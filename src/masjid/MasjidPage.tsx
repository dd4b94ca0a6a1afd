import { Stack, useLocalSearchParams } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type PageTarget, pageTarget } from '@/core/masjid/page-target';
import { masjidPageView, reportMail } from '@/core/masjid/page-view';
import { openLink } from '@/src/platform/links';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { GUTTER, PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { useMasjidActions } from './actions';
import { useMasjidPack } from './directory';
import { FollowButtons } from './FollowButtons';
import { MasjidEidCard } from './MasjidEidCard';
import { OwnJumuah } from './OwnJumuah';
import { PageTimes } from './PageTimes';
import { FormPart, Note, onPicture } from './parts';
import { ServiceGroups } from './ServiceGroups';
import { SettingsOfferCard } from './SettingsOfferCard';
import { StopFollowing } from './StopFollowing';
import { useMeasureFrom } from './use-measure-from';
import { useMasjidTimes } from './use-times';

/** The page of a masjid: the user's own, one of today or of before, or one that is only in the directory. */
export function MasjidPage() {
  const { t } = useI18n();
  const { key, id } = useLocalSearchParams<{ key?: string; id?: string }>();
  const { status, pack } = useMasjidPack();
  const [passed, setPassed] = useState(false);
  const target = useView((now, of, i18n) => pageTarget(of, pack, { key, id }, now, i18n), [pack, key, id]);
  const guard = useSecondTapGuard([target?.kind, target?.isToday], true);
  return (
    <View testID="masjid.page" {...guard} style={styles.screen}>
      {/* The title bar stays empty until the page's own heading has gone by. */}
      <Stack.Screen options={{ title: target?.name ?? '', headerTitle: passed ? undefined : '' }} />
      <Scene dim />
      <Page onPass={setPassed}>
        {target ? (
          <Content target={target} />
        ) : (
          <Note>{t(status === 'loading' ? 'masjid.pack.loading' : 'mtab.page.gone')}</Note>
        )}
      </Page>
    </View>
  );
}

const HEADING_HEIGHT = 50;

function Page({ onPass, children }: { onPass: (passed: boolean) => void; children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const { readingPad } = useLayout();
  const paddingHorizontal = readingPad(PAGE_WIDTH, GUTTER);
  return (
    <ScrollView
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => onPass(nativeEvent.contentOffset.y > HEADING_HEIGHT)}
      contentContainerStyle={[styles.content, { paddingHorizontal, paddingBottom: bottom + 90 }]}
    >
      {children}
    </ScrollView>
  );
}

function Content({ target }: { target: PageTarget }) {
  const i18n = useI18n();
  const { t } = i18n;
  const { pack } = useMasjidPack();
  const { origin } = useMeasureFrom();
  const actions = useMasjidActions();
  const { kind, key, name, entry, isToday } = target;
  const mine = kind === 'default';
  const read = useMasjidTimes(target.own ? null : entry);
  const own = target.own ?? read.times;
  const view = useView(
    (now, of, texts) => masjidPageView(now, of, texts, target, own, pack, origin),
    [target, own, pack, origin],
  );
  const { links } = view;
  const report = entry?.id ?? key;
  const tell = (body: 'mtab.service.right.body' | 'masjid.tell.body') =>
    void openLink(reportMail(t('masjid.tell.subject', { name }), t(body, { name, id: report })));
  return (
    <>
      <View style={styles.head}>
        <Text role="heading" aria-level={1} style={text.heading}>
          {name}
        </Text>
        {view.place !== '' && <Text style={text.detail}>{view.place}</Text>}
        {view.clock !== '' && <Text style={text.detail}>{view.clock}</Text>}
        {view.siteName !== '' && (
          <Text style={text.detail}>{t('mtab.page.siteName', { name: view.siteName })}</Text>
        )}
      </View>
      <View style={styles.links}>
        <Link icon="mapPin" label={t('masjid.directions')} to={links.directions} />
        <Link icon="phone" label={t('masjid.call')} to={links.call} />
        <Link icon="globe" label={t('masjid.website')} to={links.website} quiet />
      </View>

      {!mine && <FollowButtons target={target} actions={actions} />}

      <FormPart title={t('mtab.page.iqamah')}>
        {read.reading ? (
          <Note>{t('masjid.reading')}</Note>
        ) : (
          <PageTimes target={target} report={report} view={view} />
        )}
        {view.source && (
          <Text style={[onPicture, view.source.tone === 'amber' && { color: color.gold }]}>
            {view.source.text}
          </Text>
        )}
        {actions.status !== '' && (
          <View testID="masjid.page.status">
            <Note>{actions.status}</Note>
          </View>
        )}
        {view.canRead && (
          <Button
            outlined
            label={t('masjid.readTimes')}
            busy={actions.busy}
            onPress={() => (mine ? actions.readDefault() : entry && actions.followToday(entry))}
          />
        )}
        {mine && <SettingsOfferCard key={key} masjid={key} />}
      </FormPart>

      <FormPart title={t('mtab.page.jumuah')}>
        {mine ? <OwnJumuah /> : <Text style={text.body}>{view.jumuah}</Text>}
      </FormPart>

      <MasjidEidCard
        doc={view.doc}
        name={name}
        choose={mine ? 'default' : isToday ? 'today' : null}
        edit={mine}
      />

      <FormPart title={t('mtab.page.offers')}>
        <ServiceGroups
          entry={entry}
          sourceDate={view.listedOn}
          onRight={() => tell('mtab.service.right.body')}
          onMissing={() => tell('masjid.tell.body')}
        />
      </FormPart>
      {mine && <StopFollowing name={name} />}
    </>
  );
}

type LinkProps = { icon: 'mapPin' | 'phone' | 'globe'; label: string; to: string | null; quiet?: boolean };

const Link = ({ icon, label, to, quiet }: LinkProps) =>
  to && (
    <SmallButton
      icon={icon}
      label={label}
      kind={quiet ? 'quiet' : 'line'}
      onPress={() => void openLink(to)}
    />
  );

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { gap: 28, paddingTop: 12 },
  head: { gap: 4 },
  links: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: -12 },
});
