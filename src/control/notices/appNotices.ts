/** What only desktop apps tell their users. The names are those by which the page's start there asks for them. */

export { CrashReportPrompt as crashReportPrompt } from './CrashReportPrompt';
export { DropFileOverlay as dropFileOverlay } from './DropFileOverlay';
