/** Creates the client's parts in order. */
document.body.dataset.started = 'true';

export {};
