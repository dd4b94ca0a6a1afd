import { router } from 'expo-router';
import { Fragment, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { type ScrollView, useWindowDimensions, type View } from 'react-native';
import { type Choice, rowChoices } from '@/core/settings/choices';
import type { SettingsRow } from '@/core/settings/rows';
import { findRow } from '@/core/settings/screens';
import { useContentPickerAsk } from '@/src/content/catalog';
import { useI18n } from '@/src/ui/i18n';
import { NotFound } from '@/src/ui/NotFound';
import { RowsPage } from '@/src/ui/RowsPage';
import { FailedLine, LeadText, RowGroup } from '@/src/ui/rows';
import { ChoiceRow } from './ChoiceRow';
import { type SettingsTarget, useTarget } from './target';

/** A row further down than this share of the window needs scrolling. */
const IN_SIGHT = 0.8;

/** Lets the user choose a setting's value from a list, and goes back. */
export function Choose({ row: id }: { row: string }) {
  const target = useTarget();
  useContentPickerAsk(id === 'reciter');
  const row = target && findRow(target.sections, id);
  if (!target) return null;
  return row ? <Choices target={target} row={row} /> : <NotFound />;
}

function Choices({ target, row }: { target: SettingsTarget; row: SettingsRow }) {
  const { t } = useI18n();
  const { context, tv, apply } = target;
  const settings = target.use();
  const [refused, setRefused] = useState<string | null>(null);
  // Calculating the possible delays of an adhan covers a whole year.
  const list = useMemo(() => rowChoices(context, row, settings), [context, row, settings]);
  const page = useRef<ScrollView>(null);
  const chosen = useRef<View>(null);
  const { height } = useWindowDimensions();
  const show = useEffectEvent((y: number) => {
    if (y > height * IN_SIGHT) page.current?.scrollTo({ y: y - height / 3, animated: false });
  });
  // Scrolls to the chosen row.
  useEffect(() => chosen.current?.measureInWindow((_, y) => show(y)), []);
  if (!list) return <NotFound />;

  const choose = ({ key, set, asksTime }: Choice) => {
    if (asksTime) router.push({ pathname: '/time', params: { row: row.id, ...(tv && { tv }) } });
    else if (apply(set, row)) router.back();
    else setRefused(key);
  };
  return (
    <RowsPage title={list.title} testID="settings.choose" list={page}>
      {list.help && <LeadText>{list.help}</LeadText>}
      <RowGroup>
        {list.choices.map((choice) => (
          <Fragment key={choice.key}>
            <ChoiceRow
              ref={choice.selected ? chosen : undefined}
              label={choice.label}
              warning={choice.warning}
              selected={choice.selected}
              more={choice.asksTime}
              onPress={() => choose(choice)}
              testID={`settings.choice.${choice.key}`}
            />
            {refused === choice.key && <FailedLine text={t('settingsR3.saveFailed')} />}
          </Fragment>
        ))}
      </RowGroup>
    </RowsPage>
  );
}
