#import "WXApi.h"
