/**
 * The assistant: what people ask it beside the document, and what the server says of that. Texts of its answers come from
 * outside. Each message names its request, and one result ends it.
 */

import { sentAs } from './delivery';
import { jsonForm, textForm } from './forms';
import type { DocumentType } from './session';

/** → The conversation as the model reads it, the last message being the question. */
export const assistantRequest = sentAs('question', jsonForm<AssistantRequest>('aichat:'));

export interface AssistantRequest {
	messages: { role: 'user' | 'assistant'; content: string }[];
	requestId: string;
	docType: DocumentType;
	/** The name of a tone of voice, or "custom" for one that is described. */
	tone: string | null;
	customToneDescription?: string;
	emojify: boolean;
	/** That people have picked for the slides of this conversation. */
	designTemplate?: string;
	/** What the last message describes, where a button has said so: its words alone may not. */
	task?: AssistantTask;
}

export type AssistantTask = 'slides' | 'image' | 'formula';

/** → Nobody waits for this request any more. */
export const assistantCancel = sentAs('question', textForm('aichatcancel:'));

/** → What people have decided, where the assistant has asked before it goes on. */
export const assistantDecision = sentAs('question', jsonForm<AssistantDecision>('aichatapprove:'));

export interface AssistantDecision {
	requestId: string;
	action: 'approve' | 'reject';
	outline?: { title: string; slides: OutlineSlide[] };
	designTemplate?: string;
}

export interface OutlineSlide {
	part: string;
	intent: string;
	gist: string;
	title: string;
}

interface Answer {
	requestId: string;
}

/** ← The end of a request. Codes have a text in the language of the page; the others are English. */
export const assistantResult = jsonForm<AssistantResult>('aichatresult:');

export interface AssistantResult extends Answer {
	success: boolean;
	/** Markdown. */
	content?: string;
	/** A picture, in Base64. */
	imageData?: string;
	displayCode?: string;
	displayContent?: string;
	displayArgs?: (string | number)[];
	errorCode?: string;
	error?: string;
	errorArg?: string;
}

/** ← How far it is. */
export const assistantProgress = jsonForm<AssistantProgress>('aichatprogress:');

export interface AssistantProgress extends Answer {
	statusKey?: string;
	status?: string;
	statusArgs?: (string | number)[];
}

/** ← It wants to read or change the document, and waits for a decision. */
export const assistantApproval = jsonForm<AssistantApproval>('aichatapproval:');

export interface AssistantApproval extends Answer {
	toolName: string;
	summary?: string;
	/** The commands that will run on slides, as JSON. */
	transformJson?: string;
}

/** ← Of which the answer that follows asks people to pick one. */
export const assistantChoices = jsonForm<AssistantChoices>('aichatchoices:');

export interface AssistantChoices extends Answer {
	choices: { label: string }[];
}

/** ← The slides that it would make, to be gone over first. */
export const assistantOutline = jsonForm<AssistantOutline>('aichatoutline:');

export interface AssistantOutline extends Answer {
	title?: string;
	slides?: Partial<OutlineSlide>[];
}
