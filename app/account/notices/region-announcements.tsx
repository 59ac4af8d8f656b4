/*
 * Turns the loader's callbacks into React state for a render function.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useI18n } from '#ui/language/use-i18n';
import { type LoadedAnnouncements, watchAnnouncements } from './announcement-loader';

interface RegionAnnouncementsProps {
  regionId: string;
  children: (loaded: LoadedAnnouncements) => ReactNode;
}

/** Passes the announcements of a region to its child, in the player's language. */
export function RegionAnnouncements({ regionId, children }: RegionAnnouncementsProps) {
  const key = `${regionId}/${useI18n().locale}`;
  const [latest, setLatest] = useState<{ key: string; loaded: LoadedAnnouncements }>();
  useEffect(() => watchAnnouncements(regionId, (loaded) => setLatest({ key, loaded })), [regionId, key]);
  // After a change of region or language, the state still holds the previous result. Its key no
  // longer matches, so the child gets 'loading' until the new watch reports.
  return children(latest?.key === key ? latest.loaded : 'loading');
}
