/** The server's codes in words, with what it fills in. For a code that this page doesn't know, its English text shows. */

import { _ } from '../../../core/translate';
import type { AssistantProgress, AssistantResult } from '../../../protocol/assistant';

type Values = readonly (string | number)[];

/**
 * A function, because the text is needed in three places: the table below, the older plain
 * "Request timeout" error, and the timeout that the page itself reports.
 */
export const timeoutErrorMessage = () =>
	_('The request timed out. You can increase the request timeout in the AI section of the settings.');

/**
 * Keyed by the errorCode of a result. The texts are translated once, when the module is loaded, so
 * the translations have to be there by then. A {0} is filled from errorArg.
 */
const errors: Record<string, string> = {
	requestTimeout: timeoutErrorMessage(),
	requestTooLarge: _('Request too large'),
	invalidRequestFormat: _('Invalid request format'),
	requestSuperseded: _('Request superseded by a newer request'),
	noMessages: _('No messages provided'),
	messageTooLong: _('Message too long'),
	aiDisabled: _('AI features are disabled by the administrator'),
	aiNotAvailableForGuests: _('AI is not available for guests'),
	aiDisabledForDocument: _('AI features are disabled for this document'),
	aiNotConfigured: _('AI settings not configured'),
	providerUrlInvalid: _('The AI provider URL is invalid, check the AI settings'),
	imageProviderUrlInvalid: _('The AI image provider URL is invalid, check the AI settings'),
	hostNotAllowed: _('Host "{0}" is not in the allowed host list, contact your administrator'),
	networkError: _('Network error - please check your connection'),
	connectionFailed: _('Could not connect to the AI provider'),
	noResponse: _('No response from AI'),
	tooManyToolSteps: _('AI used too many tool steps'),
	outOfTokens: _(
		'The model ran out of tokens before producing output. Try a shorter input or a model with a larger output budget.',
	),
	emptyResponse: _(
		'The model returned an empty response (no tokens generated). This is usually a temporary provider issue - please retry, or try a different model.',
	),
	imageNoPrompt: _('Image generation failed: no prompt from model'),
	documentNotAvailable: _('Document not available'),
	outlineInvalid: _('The edited outline is not valid: {0}'),
	outlineNoSlides: _('Could not build any slides from the outline. Please try again.'),
	imageSettingsNotConfigured: _('AI image settings not configured'),
	imageModelNotConfigured: _('Image model not configured'),
	imageGenFailed: _('Image generation failed: {0}'),
	noImageGenerated: _('No image generated'),
	aiBadResponse: _('Failed to parse the AI response'),
	apiInvalidRequest: _('The AI provider rejected the request as invalid'),
	apiInvalidKey: _('Invalid API key'),
	apiKeyPermissions: _('API key lacks permissions'),
	apiQuotaExceeded: _('API quota exceeded - check your plan and billing details'),
	apiRateLimited: _('Rate limited - please wait a moment and retry'),
	apiServerError: _('API server error - try again later'),
	apiServiceUnavailable: _('Service temporarily unavailable'),
	apiError: _('API error ({0})'),
};

/**
 * Keyed by the statusKey of a progress message, and likewise translated at load. The numbers come
 * from statusArgs in the order of the placeholders.
 */
const statuses: Record<string, string> = {
	extractingLinkTargets: _('Extracting link targets...'),
	evaluatingFormula: _('Evaluating formula...'),
	loadingFunctionCatalog: _('Loading function catalog...'),
	thinking: _('Thinking...'),
	working: _('Working...'),
	settingFormulas: _('Setting formulas...'),
	buildingSlide: _('Building slide {0} of {1}...'),
	skippingSlide: _('Skipping slide {0}...'),
	generatingImage: _('Generating image {0} of {1}...'),
};

/** Each value takes the place of the first "{0}", "{1}" and so on. */
export function interpolate(message: string, values: Values): string {
	// "Building slide {0} of {1}..." with 2 and 5 becomes "Building slide 2 of 5...". The
	// replacement is a function, so that a $ in a host name or an error text is taken literally. A
	// placeholder without a value stays in the text.
	return values.reduce<string>((text, value, i) => text.replace(`{${i}}`, () => String(value)), message);
}

/**
 * A known code wins over the English text. After that comes the plain timeout error, which has a
 * translation though it carries no code, then whatever error text there is, and the caller's own
 * words when that is empty or absent.
 */
export function translateChatError({ errorCode = '', error, errorArg = '' }: AssistantResult, other: string) {
	// Looks at own keys only, so a code such as "toString" doesn't find something inherited from
	// Object.
	if (Object.hasOwn(errors, errorCode)) return interpolate(errors[errorCode], [errorArg]);
	return error === 'Request timeout' ? timeoutErrorMessage() : error || other;
}

export function translateProgress({
	statusKey = '',
	status = '',
	statusArgs = [],
}: AssistantProgress): string {
	// An unknown key falls back to the status text, and to an empty string when there is none.
	return Object.hasOwn(statuses, statusKey) ? interpolate(statuses[statusKey], statusArgs) : status;
}

/** In place of what the model reads of it. */
export function translateDisplay({ displayCode, displayContent, displayArgs = [] }: AssistantResult) {
	switch (displayCode) {
		case 'pickSection':
			// The sentence is translated here, while the first argument follows as it came, after
			// a blank line.
			return `${_('This document is too large to read in full. Pick a section to focus on:')}\n\n${displayArgs[0] ?? ''}`;
		case 'narrowSheet': {
			const ways = [
				_('Select a range of cells in the sheet, then ask your question again'),
				_('Reply with a range to focus on, like `A1:D100`'),
			];
			const intro = _('This sheet is too large to read in full. To narrow it down, you can:');
			// Puts the ways as Markdown list items below the introduction, separated from it by a
			// blank line.
			return `${intro}\n\n${ways.map((way) => `- ${way}`).join('\n')}`;
		}
		case 'deckReady':
			return describeDeck(displayArgs);
		default:
			// Empty content becomes undefined as well, so the message has no display text instead
			// of an empty one.
			return displayContent || undefined;
	}
}

/**
 * The counts go by position, and one that is absent is taken as 0. For 8, 1 and 0 the result is
 * "Your deck is ready: 8 slides built from the approved outline. 1 slide(s) could not be built and
 * were skipped."
 */
function describeDeck([built = 0, skipped = 0, withoutPicture = 0]: Values): string {
	const sentences: [text: string, count: string | number][] = [
		[_('Your deck is ready: {0} slides built from the approved outline.'), built],
	];
	// Counts may arrive as strings, hence the conversion. The first sentence is told in any case,
	// this one and the next only above zero.
	if (Number(skipped) > 0) {
		sentences.push([_('{0} slide(s) could not be built and were skipped.'), skipped]);
	}
	if (Number(withoutPicture) > 0) {
		sentences.push([_('{0} image(s) could not be generated and show a placeholder.'), withoutPicture]);
	}
	// Every sentence has a {0} of its own and is filled before joining; in the joined text only
	// the first {0} would get its value.
	return sentences.map(([text, count]) => interpolate(text, [count])).join(' ');
}
