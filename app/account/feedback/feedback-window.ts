/*
 * Defers loading the feedback window's code through a dynamic import.
 */
import { lazyWindow } from '#ui/layers/lazy-window.tsx';

export const FeedbackWindow = lazyWindow(async () => (await import('./feedback-center.tsx')).FeedbackCenter);
