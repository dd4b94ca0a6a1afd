import { LowHero } from './LowHero';
import { Scene } from './Scene';
import { UprightHero } from './UprightHero';
import { useHomeView } from './use-home-view';
import type { WorldProps } from './worlds';

export const PrayerGround = ({ model }: WorldProps) => (
  <Scene stage night={useHomeView(model, ({ dim }) => dim)} />
);

/** The home's hero: the prayer at hand or the next one, between the place and the day's rail. */
export const PrayerWorld = (world: WorldProps) =>
  world.frame.compact ? <LowHero {...world} /> : <UprightHero {...world} />;
