/** What people ask the assistant most, with one press: in its panel, and in its tab of the ribbon. */

import { _ } from '../../core/translate';

export interface QuickAction {
	/** Part of the action's name: "aichatquick-shorten". */
	id: string;
	/** The label, too. */
	prompt: string;
	icon: string;
}

export const quickActionIds = ['shorten', 'summarize', 'expand', 'fixgrammar'] as const;

const prompts: Record<(typeof quickActionIds)[number], string> = {
	shorten: _('Make it more concise'),
	summarize: _('Summarize this text'),
	expand: _('Expand this text'),
	fixgrammar: _('Fix grammar & spelling'),
};

export function quickActions(): QuickAction[] {
	return quickActionIds.map((id) => ({ id, prompt: prompts[id], icon: `lc_aichat_${id}.svg` }));
}
